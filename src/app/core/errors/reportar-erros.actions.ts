export interface Ocorrencia {
  /** State or service and its action or method, joined by points: "AuthState.Acoes.LoginComToken". */
  local: string;
  erro: unknown;
  info?: unknown;
  horario?: Date;
}

/** Tells the makers of the app of a failure. Completes at once and never fails. */
export class ReportarOcorrencia {
  static readonly type = '[Firebase/ReportarErros] Reportar ocorrências]';
  constructor(readonly payload: Ocorrencia) {}
}

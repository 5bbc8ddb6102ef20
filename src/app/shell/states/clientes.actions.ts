/** Clients of the current establishment who still owe something, by their id. */
export class SetarClientesPendentes {
  static readonly type = '[Clientes] Setar clientes pendentes]';
  constructor(readonly payload?: Record<string, unknown> | null) {}
}

import type { DocumentoImpressao } from './documento-impressao.model';
import type { DispositivoImpressora } from './plugin-impressora';

/** Brings back paper and printer as this phone remembers them. */
export class HabilitarModulo {
  static readonly type = '[Lib/Impressora] Habilitar módulo]';
}

/** Reads the paired printers and the connected one, quietly. */
export class VerificarDispositivos {
  static readonly type = '[Lib/Impressora] Verificar dispositivos]';
  constructor(readonly reconectar = false) {}
}

export class ConsultarDispositivos {
  static readonly type = '[Lib/Impressora] Consultar dispositivos]';
}

export class ConectarDispositivo {
  static readonly type = '[Lib/Impressora] Conectar dispositivo]';
  constructor(readonly dispositivo: DispositivoImpressora) {}
}

export class DesconectarDispositivo {
  static readonly type = '[Lib/Impressora] Desconectar dispositivo]';
}

export class SalvarLarguraPapel {
  static readonly type = '[Lib/Impressora] Salvar largura papel]';
  constructor(readonly largura: number | null) {}
}

/** Ends normally also when nothing was printed: `imprimiu` tells. */
export class Imprimir {
  static readonly type = '[Lib/Impressora] Imprimir]';
  /** A printer that did not answer in time counts as one that printed. */
  imprimiu = false;
  constructor(readonly documento: DocumentoImpressao) {}
}

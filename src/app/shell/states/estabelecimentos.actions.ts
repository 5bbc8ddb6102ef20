import type { Opcao } from '../../core/utils/opcao.model';
import type { Grupo } from '../home/diretorio.rules';

/** Opens an establishment's pages. Changes nothing in an app that belongs to one. */
export class SetarEstabelecimentoAtual {
  static readonly type = '[Estabelecimentos] Setar estabelecimento atual]';
  constructor(readonly payload: string | null) {}
}

/** Binds the app to the establishment that has this host name. */
export class BuscarEstabelecimentoDominio {
  static readonly type = '[Estabelecimentos] Buscar estabelecimento pelo domínio]';
  constructor(readonly payload: string) {}
}

/** Binds the app to the establishment of the installed phone app. */
export class SetarEstabelecimentoPacote {
  static readonly type = '[Estabelecimentos] Setar estabelecimento pelo pacote]';
  constructor(readonly payload: string) {}
}

/** Pins the open app to an establishment, or with null lets go of it. The app starts again, at its home if no address is named. */
export class SetarEstabelecimentoTarvo {
  static readonly type = '[Estabelecimentos] Setar estabelecimento Tarvo]';
  constructor(
    readonly payload: string | null,
    readonly endereco?: string,
  ) {}
}

/** Goes over to a branch, also in an app that belongs to one establishment. */
export class SetarEstabelecimentoFilial {
  static readonly type = '[Estabelecimentos] Setar estabelecimento filial]';
  constructor(readonly payload: string | null) {}
}

/** Notes that the user has been asked for the position. */
export class SetarDataSolicitacaoPermissaoLocalizacao {
  static readonly type = '[Estabelecimentos] Setar data solicitação permissão localização]';
}

/** Renews the position when it is old; it can be read from the state afterwards. */
export class ConsultarLocalizacaoUsuario {
  static readonly type = '[Estabelecimentos] Consultar localização usuário]';
}

/** The group of the directory that the user opened. */
export class SetarGrupoItens {
  static readonly type = '[Estabelecimentos] Setar grupo itens]';
  constructor(readonly payload: Grupo | null) {}
}

/** The city nearest to the user's position. */
export class SetarCidadeLocalizacao {
  static readonly type = '[Estabelecimentos] Setar cidade da localização]';
  constructor(readonly payload: Opcao<string>) {}
}

/** The city that the user chose. */
export class SetarCidadeAtual {
  static readonly type = '[Estabelecimentos] Setar cidade atual]';
  constructor(readonly payload: Opcao<string> | null) {}
}

/** Document "/contas/" of a signed-in identity: leads to the person's profile. */
export interface Conta {
  usuario: string;
}

/** Document "/permissoes/" of a profile, written by the server alone. */
export interface PermissaoUsuario {
  usuario: string;
  /** Administrator of the whole platform. */
  administradorGeral?: boolean;
  /** By establishment id. */
  estabelecimentos?: Record<string, PapeisEstabelecimento>;
}

export interface PapeisEstabelecimento {
  administrador?: boolean;
  profissional?: boolean;
  cliente?: boolean;
  /** The agendas that a professional works on. */
  agendas?: string[] | null;
}

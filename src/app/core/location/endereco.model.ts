/** A point on the map, in degrees. */
export interface Localizacao {
  latitude: number;
  longitude: number;
}

/** An address typed part by part. */
export interface EnderecoCompleto {
  rua: string;
  /** "S/N" where there is none. */
  numero: string;
  complemento?: string | null;
  bairro: string;
  cidade?: string | null;
  pontoReferencia?: string | null;
}

/** What address fields hold: a text, a point, or both. */
export interface Endereco {
  endereco: string | null;
  localizacao: Localizacao | null;
  pontoReferencia?: string | null;
  /** When present, `endereco` is made from it. */
  completo?: EnderecoCompleto | null;
}

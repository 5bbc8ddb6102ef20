/** A tab, on which a client's bookings and orders of a day are collected. */
export interface Comanda {
  id: string;
  /** Given by the server. */
  numero?: number;
}

/*
 * Reads and writes health plans through one `RecordService`, whose path has a place for the
 * client; each method first picks the client with `de` and then passes the call on.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { RecordService, type Editado } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { Convenio } from './convenio.model';

/**
 * Reading accepts an id that is still missing, while saving and deleting demand a client.
 */
type Id = string | null | undefined;

const porData = compararPor<Convenio>('data');
const porNome = compararPor<Convenio>('nome');

/** The health plans of the current establishment's clients. Screens reach it through `ClientesService`. */
@Injectable({ providedIn: 'root' })
export class ConveniosService {
  /**
   * Swapping `a` and `b` in the first comparison puts the latest date first. On equal dates it
   * gives 0, so the name decides, from A to Z.
   */
  private readonly convenios = new RecordService<Convenio>('clientes/:cliente/convenios', {
    ordem: (a, b) => porData(b, a) || porNome(a, b),
  });

  /** The latest first. */
  obterConveniosCliente(cliente: Id): Observable<Convenio[]> {
    return this.convenios.de(cliente).obterTodos();
  }

  obterConvenioCliente(cliente: Id, convenio: Id): Observable<Convenio | null> {
    return this.convenios.de(cliente).obter(convenio);
  }

  salvarConvenioCliente(cliente: string, convenio: Editado<Convenio>) {
    return this.convenios.de(cliente).salvar(convenio);
  }

  excluirConvenioCliente(cliente: string, convenio: string) {
    return this.convenios.de(cliente).excluir(convenio);
  }
}

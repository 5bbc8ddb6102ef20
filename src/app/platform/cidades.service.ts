/*
 * Reads and writes cities in two forms. Full records come from "/cidades", sorted by name, and the
 * writes go there too; the short options for lists come from the single document "cidades" under
 * "/opcoes", which is only read here.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { type Editado, RecordService } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import type { Localizacao } from '../core/location/endereco.model';
import { compararTextos } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';

/** Document "/cidades/" and its id. */
export interface Cidade {
  id: string;
  nome: string;
  localizacao: Localizacao;
}

export type OpcaoCidade = Opcao<string, { localizacao?: Localizacao | null }>;

/** The cities in which establishments are found. */
@Injectable({ providedIn: 'root' })
export class CidadesService {
  private readonly opcoes = new RecordService<ServerOptions<OpcaoCidade>>('/opcoes', {
    aguardar: true,
  });

  private readonly cidades = new RecordService<Cidade>('/cidades', {
    ordem: (a, b) => compararTextos(a.nome, b.nome),
    aguardar: true,
  });

  obterTodasCidades(): Observable<Cidade[]> {
    return this.cidades.obterTodos();
  }

  /** All, or those with the given ids. */
  @Memoizar()
  obterTodasOpcoesCidades(ids?: string[] | null): Observable<OpcaoCidade[]> {
    // Null or no argument keeps all cities, but an empty array keeps none. With options a and b,
    // the ids ["a"] leave only a. The filter runs on the device, after the whole document was
    // read.
    return this.opcoes.obter('cidades').pipe(
      map(parseServerOptions),
      map((cidades) => (ids ? cidades.filter(({ valor }) => ids.includes(valor)) : cidades)),
      compartilhar(),
    );
  }

  obterCidade(id: string | null | undefined): Observable<Cidade | null> {
    return this.cidades.obter(id);
  }

  salvarCidade(cidade: Editado<Cidade>) {
    return this.cidades.salvar(cidade);
  }

  excluirCidade(id: string) {
    return this.cidades.excluir(id);
  }
}

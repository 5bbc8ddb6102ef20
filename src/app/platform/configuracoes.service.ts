import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { Memoizar } from '../core/utils/memoizar';
import type { TermosUso } from './termos-uso.model';

/** Settings of the whole platform. */
@Injectable({ providedIn: 'root' })
export class ConfiguracoesService {
  private readonly bancoDados = inject(BancoDadosService);

  @Memoizar()
  obterConfigTermosUso(): Observable<TermosUso | null> {
    return this.bancoDados.obterDoc<TermosUso>('/configuracoes/termosUso');
  }
}

import { inject, Injectable } from '@angular/core';
import type { Timestamp } from 'firebase/firestore';
import { defer, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde, ordenar } from '../core/data/query';
import { type Editado, RecordService } from '../core/data/record-service';
import { I18N } from '../core/tokens';
import type { TermosUso } from './termos-uso.model';

/** Somebody who was sent a code to sign in with; written by the server. */
export interface VerificacaoSms {
  id: string;
  data: Timestamp;
  telefone: string;
  tentativas?: number;
}

const HORAS_VERIFICACOES = 6;

/** The platform's terms of use, and the codes that it sent to sign in with. */
@Injectable({ providedIn: 'root' })
export class ConfiguracoesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly i18n = inject(I18N);
  private readonly configuracoes = new RecordService<TermosUso>('/configuracoes', {
    aguardar: true,
  });
  private readonly verificacoes = new RecordService<VerificacaoSms>('/verificacaoSms');

  obterConfigTermosUso(): Observable<TermosUso | null> {
    return this.configuracoes.obter('termosUso');
  }

  /** Those of this moment, whatever the device keeps; rejects without a connection. */
  lerTermosUsoNoServidor(): Promise<TermosUso | null> {
    return this.bancoDados.obterDocServer<TermosUso>('/configuracoes/termosUso');
  }

  salvarConfigTermosUso(termos: Editado<TermosUso>) {
    return this.configuracoes.salvarEm('termosUso', termos);
  }

  /** Those of the last hours, the newest first. */
  obterUltimasVerificacoesSMS(): Observable<VerificacaoSms[]> {
    return defer(() => {
      const inicio = this.i18n.obterHorarioAtual();
      inicio.setHours(inicio.getHours() - HORAS_VERIFICACOES);
      return this.verificacoes.obterTodos(onde('data', '>=', inicio), ordenar('data', 'desc'));
    });
  }
}

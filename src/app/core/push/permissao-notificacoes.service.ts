import { inject, Injectable } from '@angular/core';
import { LocalStorage } from '../device/local-storage';
import { PONTE_NATIVA } from '../device/ponte-nativa';
import { ModaisService } from '../dialogs/modais.service';

/** True once the user accepted the question, false once it was skipped. */
const CHAVE = 'HABILITAR_NOTIFICACOES';

/** Asks for the permission that newer phones want for each notification. */
@Injectable({ providedIn: 'root' })
export class PermissaoNotificacoesService {
  private readonly ponte = inject(PONTE_NATIVA);
  private readonly modais = inject(ModaisService);
  private readonly localStorage = inject(LocalStorage);
  private pergunta?: Promise<void>;

  /** Whoever calls while the question is open waits for the same answer. */
  perguntar(): Promise<void> {
    return (this.pergunta ??= this.verificar().finally(() => (this.pergunta = undefined)));
  }

  private async verificar(): Promise<void> {
    const estado = await this.ponte?.permissaoNotificacoes({ habilitar: false }).catch(() => null);
    if (!estado) {
      return;
    }
    const resposta = await this.localStorage.get<boolean>(CHAVE);
    if (estado.habilitado) {
      // Asked again, should the permission be taken away one day.
      if (resposta !== null) {
        await this.localStorage.remove(CHAVE);
      }
    } else if (resposta !== false) {
      await this.solicitar(resposta === true);
    }
  }

  private async solicitar(jaAceitou: boolean): Promise<void> {
    const habilitar = await this.modais.confirmacao(
      'Você deseja habilitar o recebimento notificações?',
      'Notificações',
      ['Pular', 'Habilitar'],
    );
    if (habilitar === null) {
      return;
    }
    await this.localStorage.set(CHAVE, habilitar);
    if (!habilitar) {
      return;
    }
    // The system asks only once; after that, its settings are the only way.
    await (
      jaAceitou
        ? this.ponte?.abrirTelaConfiguracoes()
        : this.ponte?.permissaoNotificacoes({ habilitar: true })
    )?.catch(() => null);
  }
}

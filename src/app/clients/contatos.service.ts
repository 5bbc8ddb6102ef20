import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable, timeout } from 'rxjs';
import { PONTE_NATIVA, type PonteNativa } from '../core/device/ponte-nativa';
import { compararPor } from '../core/utils/comparar';
import type { Contato } from './contatos.rules';

const LIMITE_LEITURA = 15_000;

/** The phone's own address book. Screens reach it through `ClientesService`. */
@Injectable({ providedIn: 'root' })
export class ContatosService {
  private readonly ponte = inject(PONTE_NATIVA);

  /** False in a browser, which has no address book. */
  pluginContatos(): PonteNativa | false {
    return this.ponte ?? false;
  }

  /** By name. Null in a browser; rejects when the phone does not answer. */
  async carregarContatos(): Promise<Contato[] | null> {
    const { ponte } = this;
    if (!ponte) return null;
    const contatos$ = new Observable<Contato[] | null | undefined>((saida) => {
      const ouvinte = ponte.addListener('contatos', ({ contatos }) => saida.next(contatos));
      ponte.carregarContatos().then(
        (resposta) => resposta?.contatos && saida.next(resposta.contatos),
        (erro) => saida.error(erro),
      );
      return () => void ouvinte.then((registro) => registro.remove()).catch(console.error);
    });
    const contatos = await firstValueFrom(contatos$.pipe(timeout(LIMITE_LEITURA)));
    return [...(contatos ?? [])].sort(compararPor('nome'));
  }
}

/*
 * Turns a click on the host element into a WhatsApp chat with the bound number. The number becomes
 * a web link with the optional message in it, and the native bridge is then asked which of the two
 * apps are installed. Any error on that path, including finding neither app, sends the same link
 * out through the store instead.
 */
import { Directive, inject, input } from '@angular/core';
import { Store } from '@ngxs/store';
import { PONTE_NATIVA } from '../device/ponte-nativa';
import { ModaisService } from '../dialogs/modais.service';
import { FormatarDados } from '../format/formatar-dados';
import { AbrirEnderecoUrl } from './navegacao.actions';

const CONVERSA = 'https://wa.me/';
const APLICATIVOS = [
  { text: 'WhatsApp', role: 'com.whatsapp' },
  { text: 'WhatsApp Business', role: 'com.whatsapp.w4b' },
];

/** Opens a chat with a phone number: in the installed app when it is known, else by the web address. */
@Directive({ selector: '[navAbrirWhatsapp]', host: { '(click)': 'abrir()' } })
export class NavAbrirWhatsappDirective {
  private readonly store = inject(Store);
  private readonly formatarDados = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly ponte = inject(PONTE_NATIVA);

  readonly navAbrirWhatsapp = input<string | null>();
  readonly msgWhatsapp = input<string | null>();

  protected async abrir(): Promise<void> {
    const telefone = this.formatarDados.formatarInformacaoSys('celular', this.navAbrirWhatsapp());
    if (!telefone) return;
    const mensagem = this.msgWhatsapp();
    const texto = mensagem ? `?text=${encodeURIComponent(mensagem)}` : '';
    const link = CONVERSA + telefone.replace(/\D/g, '') + texto;
    try {
      await this.abrirAplicativo(link);
    } catch (erro) {
      console.warn('abrirWhatsapp', erro);
      this.store.dispatch(new AbrirEnderecoUrl({ url: link }));
    }
  }

  private async abrirAplicativo(link: string): Promise<void> {
    const instalados = [];
    for (const aplicativo of APLICATIVOS) {
      // Without a bridge the whole chain gives undefined, and a failed query gives null; both
      // count as not installed, so the other app is still checked.
      const resposta = await this.ponte
        ?.pacoteInstalado({ pacote: aplicativo.role })
        .catch(() => null);
      if (resposta?.instalado) instalados.push(aplicativo);
    }
    if (!instalados.length) throw new Error('Whatsapp aparenta não estar instalado!');

    // The role of the chosen entry doubles as the package name. An empty answer from the sheet
    // opens nothing, and since nothing is thrown, the web link stays closed too.
    const pacote =
      instalados.length === 1
        ? instalados[0].role
        : await this.modais.mostrarActionSheet(
            instalados,
            'Quero utilizar/abrir o aplicativo:',
            'Aplicativo',
          );
    if (pacote) await this.ponte!.abrirWhatsapp({ pacote, link });
  }
}

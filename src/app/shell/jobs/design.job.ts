/*
 * Follows the current establishment and applies its look each time its record emits. On a native
 * platform the status bar is coloured, in a browser the title, icon and meta tags are set; time
 * zone and colours are handed on in both. A missing record passes through as null, so leaving an
 * establishment brings the defaults back instead of keeping the last look.
 */
import { inject } from '@angular/core';
import { Meta, Title } from '@angular/platform-browser';
import { Capacitor } from '@capacitor/core';
import { switchMap, tap } from 'rxjs';
import { DesignCores } from '../../core/display/design-cores';
import type { Estabelecimento } from '../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { AMBIENTE, I18N } from '../../core/tokens';
import { FaviconService } from './favicon.service';

type Atual = Estabelecimento | null;

const DESCRICAO =
  'Agendamentos e Pedidos Online, Deliverys, Notificações, Gestão Financeira, Fidelização, Chat, Evoluções/Prontuarios/Anotações, Relatórios gerenciais, ... ';
const COR_PADRAO = '#262626';

/** Gives the app the current establishment's name, icon, colours and time zone. */
export function design() {
  const i18n = inject(I18N);
  const designCores = inject(DesignCores);
  const estabelecimentos = inject(EstabelecimentosService);
  // Called here, while `inject` still works; the function it returns runs later, outside the
  // injection context.
  const setarMetaTags = criarSetarMetaTags();

  return inject(PermissoesService).estabelecimento$.pipe(
    switchMap((id) => estabelecimentos.obterEstabelecimento(id)),
    tap((atual) => {
      if (Capacitor.isNativePlatform()) {
        // Not awaited: time zone and colours need not wait for the plugin, and the function
        // catches its own errors.
        void atualizarCorStatusBar(atual, designCores);
      } else {
        setarMetaTags(atual);
      }
      i18n.setarTimeZone(atual?.fusoHorario);
      designCores.carregarDesignCores(atual?.admin?.coresDesign);
    }),
  );
}

function criarSetarMetaTags() {
  const title = inject(Title);
  const meta = inject(Meta);
  const favicon = inject(FaviconService);
  const { imagemDivulgacao } = inject(AMBIENTE);

  return (atual: Atual) => {
    const icone = atual?.icone?.url;
    // `||` rather than `??`, so that an empty name also gives the default.
    title.setTitle(atual?.nome || 'Tarvo');
    favicon.setFavicon(icone || 'favicon.ico');
    meta.updateTag({ name: 'description', content: atual?.admin?.descricao || DESCRICAO });
    meta.updateTag({ name: 'og:image', content: icone || imagemDivulgacao || '' });
  };
}

async function atualizarCorStatusBar(atual: Atual, designCores: DesignCores): Promise<void> {
  const cor = corTema(atual?.admin?.manifest);
  try {
    // Loaded on demand, so a browser never fetches the plugin's wrapper from here.
    const { StatusBar, Style } = await import('@capacitor/status-bar');
    // "Light" is for a light background.
    const clara = designCores.obterNivelBrilhoRGB(cor) > 128;
    // A brightness of 200 gives the light style; exactly 128 still gives the dark one.
    await StatusBar.setStyle({ style: clara ? Style.Light : Style.Dark });
    if (Capacitor.getPlatform() === 'android') await StatusBar.setBackgroundColor({ color: cor });
  } catch (erro) {
    console.error('atualizarCorStatusBar', erro);
  }
}

/** The colour that the establishment's web manifest names. */
export function corTema(manifest: string | null | undefined): string {
  try {
    // An empty manifest, one without the colour and the JSON text "null" all end at the default;
    // text that cannot be parsed gets there through the catch.
    return (manifest && JSON.parse(manifest)?.theme_color) || COR_PADRAO;
  } catch (erro) {
    console.error('atualizarCorStatusBar', erro);
    return COR_PADRAO;
  }
}

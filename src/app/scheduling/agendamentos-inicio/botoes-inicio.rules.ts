import type {
  Estabelecimento,
  SobreEstabelecimento,
} from '../../core/establishment/estabelecimento.model';
import type { ConfigPedidos } from '../../restaurant/config-pedidos.model';

/** What the buttons depend on. Null until it has been read. */
export interface VisaoBotoes {
  e: Pick<Estabelecimento, 'agendamentos'> | null;
  /** The user belongs to the staff. */
  btnAdministrativo: boolean | null;
  mostrarBotaoAgendeAgora: boolean | null;
  restaurante: { config: ConfigPedidos | null } | null;
  meusPets: boolean | null;
  sobre: SobreEstabelecimento | null;
}

export interface BotaoInicio {
  texto: string;
  /** Below the establishment's address. */
  caminho: string;
}

/** The large buttons of an establishment's home, in their order: none before it is known who looks at them. */
export function botoesInicio(visao: VisaoBotoes): BotaoInicio[] {
  const { btnAdministrativo, restaurante, sobre } = visao;
  if (btnAdministrativo === null) return [];

  const { labelBtnAgendeAgora, labelBtnMeusHorarios } = visao.e?.agendamentos ?? {};
  const labelCardapio = restaurante?.config?.labelBotaoCardapioTelaInicial;
  const cliente = [
    visao.mostrarBotaoAgendeAgora &&
      botao(labelBtnAgendeAgora || 'Agende Agora', '/a/agende-agora'),
    labelCardapio && botao(labelCardapio, '/r/cardapio'),
    botao(labelBtnMeusHorarios || 'Meus Horários', '/a/meus-horarios'),
    visao.meusPets && botao('Meus Pets', '/meus-pets'),
  ];
  return [
    ...(btnAdministrativo ? [botao('Agenda', '/a/agenda')] : cliente),
    sobre && sobre.ativo !== false && botao(sobre.titulo ?? '', '/sobre'),
  ].filter((opcional) => !!opcional);
}

const botao = (texto: string, caminho: string): BotaoInicio => ({ texto, caminho });

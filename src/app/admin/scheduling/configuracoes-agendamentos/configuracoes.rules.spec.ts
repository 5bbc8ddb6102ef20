/*
 * Runs comPadroes on small stored settings and compares the outcome with the fields each row
 * names. The rows cover missing, emptied and nested settings as well as the old yes or no for
 * cancelling.
 */
import type { ConfigAgendamento } from '../../../core/establishment/estabelecimento.model';
import { comPadroes } from './configuracoes.rules';

it.each<[string, ConfigAgendamento, ConfigAgendamento]>([
  [
    'what is missing has its default',
    { mostrarValor: true },
    {
      mostrarValor: true,
      mostrarAgendas: true,
      limiteAgendamentosConfirmacaoAutomatica: 2,
      agendamentos: {
        labelBtnAgendeAgora: 'Agende Agora',
        labelBtnMeusHorarios: 'Meus Horários',
        labelBtnMarcarHorario: 'Marcar Horário!',
        agendarSomenteComUmaAgenda: false,
        regraTotalizadores: 'Previsão + Pacotes',
      },
    },
  ],
  [
    'what was emptied stays empty',
    { limiteAgendamentosConfirmacaoAutomatica: null, situacoesCobranca: null },
    { limiteAgendamentosConfirmacaoAutomatica: null, situacoesCobranca: null },
  ],
  [
    'a map is taken as it is',
    { agendamentos: { labelBtnAgendeAgora: 'Marque já' } },
    { agendamentos: { labelBtnAgendeAgora: 'Marque já' } },
  ],
  ['old yes', { mostrarBotaoCancelamento: true }, { mostrarBotaoCancelamento: 6 }],
  ['old no', { mostrarBotaoCancelamento: false }, { mostrarBotaoCancelamento: 0 }],
])('%s', (_, config, esperado) => {
  // toMatchObject ignores further fields, so a row need not repeat the other defaults.
  const campos = comPadroes(config);
  expect(campos).toMatchObject(esperado);
  // The nested map is compared exactly, which proves that no default labels are mixed into a
  // stored one. A row without a map compares the result with itself and so checks nothing here.
  expect(campos.agendamentos).toEqual(esperado.agendamentos ?? campos.agendamentos);
});

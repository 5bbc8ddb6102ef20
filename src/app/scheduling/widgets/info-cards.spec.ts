/*
 * Renders many info cards against one set of stored records and compares the text a reader would
 * see. The records are seeded once, under the paths that the services read, and then a table of
 * cases runs through a single loop. A case is a component, its inputs and the expected text, so a
 * new card needs a row and perhaps a record, but no new test. Changing a shared record can alter
 * the text of several cases.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { InfoComandaComponent } from '../../tabs/widgets/info-comanda.component';
import { InfoAvaliacaoComponent } from '../../clients/detalhe-cliente/info-avaliacao.component';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { InfoProntuarioAtendimentoComponent } from '../../clients/detalhe-cliente/info-prontuario-atendimento.component';
import { I18N } from '../../core/tokens';
import { InfoCategoriasLancamentoComponent } from '../../finance/listagem-lancamentos/info-categorias-lancamento.component';
import { InfoLancamentoComponent } from '../../finance/widgets/info-lancamento.component';
import { InfoPacoteComponent } from '../../finance/widgets/info-pacote.component';
import { InfoCidadesComponent } from '../../platform/widgets/info-cidades.component';
import { InfoPedidoComponent } from '../../restaurant/widgets/info-pedido.component';
import { InfoAgendamentoComponent } from './info-agendamento.component';
import { InfoAgendamentosComponent } from './info-agendamentos.component';
import { InfoAgendasComponent } from './info-agendas.component';
import { InfoConfirmacaoPresencaComponent } from './info-confirmacao-presenca.component';
import { InfoInformativosAgendamentoComponent } from './info-informativos-agendamento.component';
import { InfoServicosComponent } from './info-servicos.component';

/**
 * Prefix of the records that belong to the establishment; its id has to match the one the test
 * starts with, or the cards look elsewhere.
 */
const E = '/estabelecimentos/salao';
/**
 * Expected texts show this instant as 09:15, so they hold only in a time zone three hours behind
 * UTC.
 */
const QUANDO = new Date('2027-01-14T12:15:00Z');
/**
 * Serves both as a stored record and as a direct input. Its day and time are plain strings, not an
 * instant, and its price of 0 proves that zero is still printed.
 */
const AGENDAMENTO = {
  data: '2027-01-14',
  inicio: '09:15',
  duracao: '00:30',
  situacao: 'Confirmado',
  valor: 0,
  servicos: ['corte', 'barba'],
  agendas: ['ana', 'bia'],
};
/**
 * Gaps in the records are deliberate cases. Barba has no nomeCompleto, so its nome is shown;
 * booking b has a null price, which disappears, and an automatic replica, which adds the mark at
 * the end. The package 'aberto' has no end date, and 'luz' has no package at all, so its card
 * falls back to the entry's own date. Nothing is stored for the id 'x'.
 */
const REGISTROS = {
  [E]: { id: 'salao' },
  '/opcoes/cidades': {
    opcoes: [
      { valor: 'sp', label: 'São Paulo' },
      { valor: 'mao', label: 'Manaus' },
    ],
  },
  [`${E}/agenda/ana`]: { nome: 'Ana', cidade: 'sp' },
  [`${E}/agenda/bia`]: { nome: 'Bia' },
  [`${E}/servicos/corte`]: { nome: 'Corte', nomeCompleto: 'Corte masculino' },
  [`${E}/servicos/barba`]: { nome: 'Barba' },
  [`${E}/informativosServicos/pet`]: { titulo: 'Pet', descricao: 'Traga a coleira' },
  [`${E}/agendamentos/a`]: AGENDAMENTO,
  [`${E}/agendamentos/b`]: {
    ...AGENDAMENTO,
    valor: null,
    servicos: ['barba'],
    agendas: ['bia'],
    replica: { automatico: true },
  },
  [`${E}/prontuariosAtendimento/a`]: { descricao: 'Máquina 2' },
  [`${E}/clientes/rui/avaliacoes/pele`]: { dataAvaliacao: QUANDO, diagnostico: 'Sensível' },
  [`${E}/lancamentos/luz`]: { tipo: 'Despesa', descricao: 'Luz', dataLancamento: QUANDO },
  [`${E}/lancamentos/mensal`]: {
    descricao: 'Quatro cortes',
    pacote: { inicio: '2027-01-01', termino: '2027-01-31' },
  },
  [`${E}/lancamentos/aberto`]: { descricao: 'Cortes', pacote: { inicio: '2027-01-01' } },
  [`${E}/categoriasLancamentos/fixo`]: { nome: 'Fixos' },
  [`${E}/restaurante/pedidos/realizados/p`]: { numero: 2701140042, dataCadastro: QUANDO },
};

const ANA_E_BIA = ['ana', 'bia'];
/**
 * One answer of each shape: text, address, day, instant and null. The simplified card keeps only
 * the one with mostrar true, while the full card also prints 'Casa', whose mostrar is false. The
 * instant 17:30 UTC reads as 14:30, and the null entry is passed over.
 */
const RESPOSTAS = [
  { id: 'pet', titulo: 'Pet', valor: 'Rex', mostrar: true },
  {
    id: 'antiga',
    titulo: 'Casa',
    valor: { endereco: 'Rua A, 1', pontoReferencia: 'Praça' },
    mostrar: false,
  },
  { id: 'dia', titulo: 'Desde', tipo: 'data', valor: '2027-01-02' },
  { id: 'hora', titulo: 'Chegada', tipo: 'datahora', valor: '2027-01-14T17:30:00.000Z' },
  null,
];
/**
 * Used twice: as it is, the reason is printed; with realizado true the same reason is left out.
 */
const PRESENCA = { dataConfirmacaoPresenca: QUANDO, motivoCancelamento: 'Viagem' };

/**
 * Whitespace in the expected texts is single and trimmed, which is why 'Bia,' ends without the
 * space of its separator. The client 'x' has no record, so the name comes from
 * clienteNaoCadastrado. The order number 2701140042 is split after six digits into 270114-0042.
 */
const CASOS: [Type<unknown>, Record<string, unknown>, string][] = [
  [
    InfoAgendamentoComponent,
    { agendamento: 'a' },
    'Horário: Qui 14/Jan/27 09:15 (Corte masculino & Barba)',
  ],
  // As it is kept on the device until the server has it.
  [
    InfoAgendamentoComponent,
    { agendamento: AGENDAMENTO },
    'Horário: Qui 14/Jan/27 09:15 (Corte masculino & Barba)',
  ],
  [
    InfoAgendamentosComponent,
    { agendamentos: ['a', 'b'] },
    'Horários: Qui 14/Jan/27 09:15 (Corte masculino & Barba) Confirmado - Ana & Bia - R$ 0,00 ' +
      'Qui 14/Jan/27 09:15 (Barba) Confirmado - Bia [Contínuo Ativo]',
  ],
  [InfoAgendasComponent, { agendas: ANA_E_BIA }, 'Agenda(s): Ana (São Paulo) & Bia'],
  [InfoAgendasComponent, { agendas: ['bia', 'x'], label: '', separador: ', ' }, 'Bia,'],
  [InfoCidadesComponent, { cidades: ['mao', 'sp'] }, 'Cidades(s): Manaus & São Paulo'],
  [InfoServicosComponent, { servicos: ['barba'] }, 'Serviço(s): Barba'],
  [
    InfoConfirmacaoPresencaComponent,
    { agendamento: PRESENCA, index: 2 },
    '2) Dt. Conf. Presença: 14/Jan 09:15 Motivo Canc.: Viagem',
  ],
  [
    InfoConfirmacaoPresencaComponent,
    { agendamento: { ...PRESENCA, realizado: true }, index: 0 },
    'Dt. Conf. Presença: 14/Jan 09:15',
  ],
  [
    InfoInformativosAgendamentoComponent,
    { informativos: RESPOSTAS, simplificado: true },
    'Pet: Rex',
  ],
  [
    InfoInformativosAgendamentoComponent,
    { informativos: RESPOSTAS },
    'Mais Informações Pet Traga a coleira Rex Casa Rua A, 1 (Ponto Ref.: Praça) Desde 02/01/2027 Chegada 14/01/2027 14:30',
  ],
  [
    InfoClienteComponent,
    { cliente: 'x', clienteNaoCadastrado: { nome: 'Marta' } },
    'Cliente: Marta',
  ],
  [InfoAvaliacaoComponent, { cliente: 'rui', avaliacao: 'pele' }, '14/01/2027 09:15 Sensível'],
  [
    InfoProntuarioAtendimentoComponent,
    { prontuario: 'a' },
    'Qui 14/Jan/27 09:15 (Corte masculino & Barba) Confirmado - Ana & Bia Máquina 2',
  ],
  [InfoLancamentoComponent, { lancamento: 'luz' }, 'Despesa: Luz (14/Jan/27 09:15)'],
  [
    InfoPacoteComponent,
    { pacote: 'mensal' },
    'Pacote: Quatro cortes (01 / Janeiro / 27 à 31 / Janeiro / 27)',
  ],
  [InfoPacoteComponent, { pacote: 'aberto' }, 'Pacote: Cortes (01 / Janeiro / 27)'],
  [InfoPacoteComponent, { pacote: 'luz' }, 'Pacote: Luz (14/Jan/27 09:15)'],
  [InfoCategoriasLancamentoComponent, { categorias: [] }, 'Categoria(s): Não categorizado'],
  [InfoCategoriasLancamentoComponent, { categorias: ['fixo'] }, 'Categoria(s): Fixos'],
  [InfoComandaComponent, { comanda: { numero: 7 } }, '07'],
  [InfoComandaComponent, { comanda: {} }, '...'],
  [InfoPedidoComponent, { pedido: 'p' }, 'Pedido: 270114-0042 (14/Jan/27 09:15)'],
];

// Seeding comes before the first card is created, and the locale is awaited too, since the
// expected texts contain Portuguese names such as 'Qui' and 'Janeiro'.
it('names every kind of record', async () => {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await semear(nucleo.ambiente, REGISTROS);
  await nucleo.entrar({ administradorGeral: true });
  await TestBed.inject(I18N).setarIdiomaLocalizacao();

  // The cases share one environment and run in turn, so a failing one stops those after it.
  for (const [cartao, entradas, esperado] of CASOS) {
    const fixture = TestBed.createComponent(cartao);
    const elemento: HTMLElement = fixture.nativeElement;
    // Inputs are set by name before the first rendering, so required ones are there in time. No
    // change detection is started by hand: the poll below repeats until rendering and lookups have
    // produced the text.
    Object.entries(entradas).forEach(([nome, valor]) => fixture.componentRef.setInput(nome, valor));
    // As it is read: blocks stand apart.
    await expect.poll(() => elemento.innerText.replace(/\s+/g, ' ').trim()).toBe(esperado);
  }
});

/*
 * Draws the small info cards for bookings, clients, finance, orders and tabs from made-up records,
 * without a back end. The component provides its own replacements for the services, whose read
 * methods look ids up in tables, so the ids written in the template have to match the keys of
 * those tables. A few cards are handed a whole record instead. The last section keeps its messages
 * in a signal, and the message form adds to it.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { of } from 'rxjs';
import { GestaoComandasService } from '../app/tabs/gestao-comandas.service';
import { InfoComandaComponent } from '../app/tabs/widgets/info-comanda.component';
import { ClientesService } from '../app/clients/clientes.service';
import { PetshopService } from '../app/clients/petshop.service';
import { ProntuariosService } from '../app/clients/prontuarios.service';
import { FormEnviarMensagemComponent } from '../app/clients/chat/form-enviar-mensagem.component';
import { InfoAvaliacaoComponent } from '../app/clients/detalhe-cliente/info-avaliacao.component';
import { InfoClienteComponent } from '../app/clients/widgets/info-cliente.component';
import { InfoPetComponent } from '../app/clients/widgets/info-pet.component';
import { InfoProntuarioAtendimentoComponent } from '../app/clients/detalhe-cliente/info-prontuario-atendimento.component';
import { SituacoesAgendamento } from '../app/core/enums/agendamento';
import { AgendasService } from '../app/core/establishment/agendas.service';
import { EstabelecimentosService } from '../app/core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../app/core/establishment/profissionais.service';
import { PermissoesService } from '../app/core/identity/permissoes.service';
import { CategoriasLancamentosService } from '../app/finance/categorias-lancamentos.service';
import { FinanceiroService } from '../app/finance/financeiro.service';
import { InfoCategoriasLancamentoComponent } from '../app/finance/listagem-lancamentos/info-categorias-lancamento.component';
import { InfoLancamentoComponent } from '../app/finance/widgets/info-lancamento.component';
import { InfoPacoteComponent } from '../app/finance/widgets/info-pacote.component';
import { ExibirTextoLinksComponent } from '../app/media/content/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../app/media/files/imagem/imagem.component';
import { CategoriasService } from '../app/platform/categorias.service';
import { CidadesService } from '../app/platform/cidades.service';
import { InfoCategoriasComponent } from '../app/platform/widgets/info-categorias.component';
import { InfoCidadesComponent } from '../app/platform/widgets/info-cidades.component';
import { PedidosService } from '../app/restaurant/pedidos.service';
import { InfoPedidoComponent } from '../app/restaurant/widgets/info-pedido.component';
import { AgendamentosService } from '../app/scheduling/agendamentos.service';
import { InfoAgendamentoComponent } from '../app/scheduling/widgets/info-agendamento.component';
import { InfoAgendamentosComponent } from '../app/scheduling/widgets/info-agendamentos.component';
import { InfoAgendasComponent } from '../app/scheduling/widgets/info-agendas.component';
import { InfoConfirmacaoPresencaComponent } from '../app/scheduling/widgets/info-confirmacao-presenca.component';
import { InfoInformativosAgendamentoComponent } from '../app/scheduling/widgets/info-informativos-agendamento.component';
import { InfoProfissionalComponent } from '../app/scheduling/widgets/info-profissional.component';
import { InfoServicosComponent } from '../app/scheduling/widgets/info-servicos.component';

/** A service whose every read finds a record in this table. */
const comRegistros = (metodo: string, registros: Record<string, object>) => ({
  // The object gets one method, under the name passed in. It accepts any number of ids and uses
  // the first one that is a key of the table, so it also serves reads that take an owner's id as
  // well: with 'rui' and 'pele', only 'pele' is a key of the assessments table, so that record is
  // found whatever the order. With no match, find gives undefined, the lookup finds nothing and
  // the stream emits null. The answer comes synchronously on subscribing, and the stream then
  // completes.
  [metodo]: (...ids: string[]) => of(registros[ids.find((id) => id in registros)!] ?? null),
});
/**
 * Emits one list in which each label is also its own value, which is why the template names cities
 * and categories by their visible text.
 */
const opcoes = (...labels: string[]) => of(labels.map((label) => ({ valor: label, label })));

/**
 * A fixed instant, so the samples do not change from day to day. It is given in UTC: in a zone
 * three hours behind, the local time reads 09:15.
 */
const QUANDO = new Date('2027-01-14T12:15:00Z');
/**
 * One booking for each value of the enum, which is both its key and its id; the position i varies
 * the rest. At i = 0 the price is 0, with two services and two agendas. At i = 2 it is 75, with
 * two services, one agenda and the only replica. At i = 3 it is 112.5, with one service and two
 * agendas. Reordering the enum therefore moves these variations to other situations.
 */
const AGENDAMENTOS = Object.fromEntries(
  Object.values(SituacoesAgendamento).map((situacao, i) => [
    situacao,
    {
      id: situacao,
      situacao,
      valor: i && 37.5 * i,
      dataHoraInicio: QUANDO,
      servicos: i % 2 ? ['corte'] : ['corte', 'barba'],
      agendas: i % 3 ? ['ana'] : ['ana', 'sala'],
      replica: i === 2 ? { automatico: true } : null,
    },
  ]),
);

/**
 * Providers on a component are found before those of the root, so the cards in this template
 * inject these objects. Each offers only the methods listed, and a card that starts to call
 * another one needs it added here. The tab and the order are passed as whole records, so their
 * services are empty objects; an id given to the tab card instead would need obterComanda. The key
 * 'luz' occurs both as an entry and as a category, without a clash, because each service has its
 * own table.
 */
@Component({
  selector: 'app-cards-gallery',
  imports: [
    ExibirTextoLinksComponent,
    FormEnviarMensagemComponent,
    ImagemComponent,
    InfoAgendamentoComponent,
    InfoAgendamentosComponent,
    InfoAgendasComponent,
    InfoAvaliacaoComponent,
    InfoCategoriasComponent,
    InfoCategoriasLancamentoComponent,
    InfoCidadesComponent,
    InfoClienteComponent,
    InfoComandaComponent,
    InfoConfirmacaoPresencaComponent,
    InfoInformativosAgendamentoComponent,
    InfoLancamentoComponent,
    InfoPacoteComponent,
    InfoPedidoComponent,
    InfoPetComponent,
    InfoProfissionalComponent,
    InfoProntuarioAtendimentoComponent,
    InfoServicosComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [
    { provide: PermissoesService, useValue: { estabelecimento$: of('demo') } },
    { provide: AgendamentosService, useValue: comRegistros('obterAgendamento', AGENDAMENTOS) },
    {
      provide: AgendasService,
      useValue: comRegistros('obterAgenda', {
        ana: { nome: 'Ana Lima', cidade: 'São Paulo' },
        sala: { nome: 'Sala 1' },
      }),
    },
    {
      provide: EstabelecimentosService,
      useValue: {
        ...comRegistros('obterServico', {
          corte: { nome: 'Corte', nomeCompleto: 'Corte masculino' },
          barba: { nome: 'Barba' },
        }),
        // Takes no ids and gives the same single question each time. Its id, 'pet', matches the
        // first of the respostas below; 'casa' has no counterpart here, so both cases are on show.
        obterInformativosServicos: () =>
          of([{ id: 'pet', titulo: 'Pet', descricao: 'Como cuidamos: https://example.com/pets' }]),
      },
    },
    {
      provide: ProfissionaisService,
      useValue: comRegistros('obterProfissional', { ana: { nome: 'Ana Lima' } }),
    },
    {
      provide: ClientesService,
      useValue: {
        ...comRegistros('obterCliente', { rui: { nome: 'Rui Costa' } }),
        ...comRegistros('obterAvaliacaoCliente', {
          pele: { dataAvaliacao: QUANDO, diagnostico: 'Pele sensível' },
        }),
      },
    },
    { provide: PetshopService, useValue: comRegistros('obterPet', { rex: { nome: 'Rex' } }) },
    {
      provide: ProntuariosService,
      useValue: comRegistros('obterProntuario', {
        p: { id: 'Realizado', descricao: 'Corte com máquina 2.\nFotos: https://example.com/fotos' },
      }),
    },
    {
      provide: FinanceiroService,
      useValue: comRegistros('obterLancamento', {
        luz: { tipo: 'Despesa', descricao: 'Conta de luz', dataLancamento: QUANDO },
        mensal: {
          descricao: 'Quatro cortes',
          pacote: { inicio: '2027-01-01', termino: '2027-01-31' },
        },
      }),
    },
    {
      provide: CategoriasLancamentosService,
      useValue: comRegistros('obterCategoria', {
        luz: { nome: 'Energia' },
        fixo: { nome: 'Fixos' },
      }),
    },
    {
      provide: CidadesService,
      useValue: { obterTodasOpcoesCidades: () => opcoes('São Paulo', 'Manaus') },
    },
    {
      provide: CategoriasService,
      useValue: { obterTodasOpcoesCategorias: () => opcoes('Barbearia', 'Pet shop') },
    },
    { provide: GestaoComandasService, useValue: {} },
    { provide: PedidosService, useValue: {} },
  ],
  template: `
    <section>
      <app-info-agendamentos [agendamentos]="agendamentos" />
    </section>
    <section>
      <p><app-info-agendamento agendamento="Confirmado" /></p>
      <p><app-info-agendas [agendas]="['ana', 'sala']" /></p>
      <p><app-info-servicos [servicos]="['corte', 'barba']" /></p>
      <p><app-info-cidades [cidades]="['Manaus', 'São Paulo']" /></p>
      <p><app-info-categorias [categorias]="['Barbearia', 'Pet shop']" /></p>
      <p><app-info-profissional profissional="ana" /></p>
      <app-info-confirmacao-presenca [agendamento]="presenca" [index]="2" />
      <app-info-informativos-agendamento simplificado [informativos]="respostas" />
    </section>
    <section>
      <app-info-informativos-agendamento [informativos]="respostas" />
    </section>
    <section>
      <p><app-info-cliente cliente="rui" /></p>
      <p><app-info-cliente [clienteNaoCadastrado]="{ nome: 'Marta Reis' }" /></p>
      <p><app-info-pet pet="rex" /></p>
      <p><app-info-avaliacao cliente="rui" avaliacao="pele" /></p>
      <app-info-prontuario-atendimento prontuario="p" />
    </section>
    <section>
      <p><app-info-lancamento lancamento="luz" /></p>
      <p><app-info-pacote pacote="mensal" /></p>
      <p><app-info-categorias-lancamento [categorias]="['luz', 'fixo']" /></p>
      <p><app-info-categorias-lancamento /></p>
      <p>Comanda <app-info-comanda [comanda]="{ id: 'c', numero: 7 }" /></p>
      <p><app-info-pedido [pedido]="pedido" /></p>
    </section>
    <section class="imagens">
      <app-imagem class="avatar border-secondary" iconePadrao="assets/contato.svg" />
      <app-imagem class="thumb" iconePadrao="assets/pets.svg" iconeCor="primary" />
      <app-imagem class="avatar cover" imagemComZoom [imagem]="{ url: 'icone.svg' }" />
    </section>
    <section>
      @for (mensagem of mensagens(); track $index) {
        <p><app-exibir-texto-links [texto]="mensagem" /></p>
      }
      <app-form-enviar-mensagem
        placeholder="Escreva uma mensagem"
        (salvar)="mensagens.set([...mensagens(), $event])"
      />
    </section>
  `,
  styles: `
    section {
      max-width: var(--largura);
      margin-bottom: 16px;
      padding: 16px;
      background: var(--ion-card-background);
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
    }
    section > p {
      margin: 0 0 8px;
    }
    .imagens {
      display: flex;
      gap: 16px;
    }
  `,
})
export class CardsGalleryComponent {
  /**
   * Only the ids are passed on; the records behind them are in the table that obterAgendamento
   * reads.
   */
  protected readonly agendamentos = Object.keys(AGENDAMENTOS);
  /**
   * The cast to never fits any declared type, so a plain Date is accepted here whatever date type
   * the card's input asks for; the compiler no longer checks this value. The record has both a
   * confirmation date and a reason for cancelling.
   */
  protected readonly presenca = {
    dataConfirmacaoPresenca: QUANDO as never,
    motivoCancelamento: 'Vou viajar',
  };
  /**
   * Two shapes of answer: a text with a line break in it, and an object that holds an address.
   * Only the first sets mostrar.
   */
  protected readonly respostas = [
    { id: 'pet', titulo: 'Pet', valor: 'Rex,\nque morde', mostrar: true },
    { id: 'casa', titulo: 'Endereço', valor: { endereco: 'Rua das Flores, 10' } },
  ];
  /**
   * A whole record, not an id, since the service provided for orders has no read method. The date
   * is cast for the same reason as in presenca.
   */
  protected readonly pedido = { id: 'p', numero: 2701140042, dataCadastro: QUANDO as never };
  /**
   * The template sets a new array for each message sent. A signal compares by identity, so pushing
   * into the same array would not count as a change and the list would not be redrawn. The
   * messages are tracked by index because they are plain strings without ids, and the same text
   * may be sent twice.
   */
  protected readonly mensagens = signal(['Chego às 9h.\nÉ aqui? https://example.com/mapa']);
}

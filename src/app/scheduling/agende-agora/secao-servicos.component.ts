/*
 * Offers cities, packages and services, the first two only when their lists have entries. For the
 * services one of several views is picked in a fixed order: nothing available, not loaded for lack
 * of a connection, or a field for choosing. While the lists are still loading with a connection,
 * none of them shows. The rules rest on the difference between a missing list, which is not known
 * yet, and an empty one, which is known to hold nothing.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { Store } from '@ngxs/store';
import { SEM_CONEXAO } from '../../core/data/writes';
import { InternetState } from '../../core/device/internet.state';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import { CampoServicosAgendamentoComponent } from '../widgets/campo-servicos-agendamento/campo-servicos-agendamento.component';
import type { VisaoAgendeAgora } from './dados-agende-agora';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';

/** What will be done, and where and how it is paid when that narrows the choice. */
@Component({
  selector: 'app-secao-servicos',
  imports: [
    CampoServicosAgendamentoComponent,
    FormCampoFormularioDirective,
    FormCampoMarcarComponent,
    FormLinhaComponent,
    ReactiveFormsModule,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styleUrl: './secoes.css',
  template: `
    @let escolhas = dados().escolhas;
    @let estabelecimento = dados().estabelecimento;
    @let valor = dados().mostrarValor ? dados().valor : null;
    <ng-container [formGroup]="formulario()">
      @if (dados().cidades?.length) {
        <form-linha rotulo="Cidades">
          @if (!escolhas?.cidade) {
            <small formLinhaExtra>(Selecione uma)</small>
          }
          <form-campo-marcar
            formControlName="cidade"
            formCampoFormulario
            [opcoes]="dados().cidades"
          />
        </form-linha>
      }
      @if (dados().pacotes?.length) {
        <form-linha rotulo="Pacote">
          @if (escolhas?.pacote?.extras; as pacote) {
            <small formLinhaExtra>
              (Saldo Disponível:
              @if (pacote.sessoes) {
                {{ pacote.sessoesSaldo }} de {{ pacote.sessoes }})
              } @else {
                {{ pacote.valorSaldo | utilsFormatarValor: 'valor' : 'R$ ' }} de
                {{ pacote.valorTotal | utilsFormatarValor: 'valor' : 'R$ ' }})
              }
            </small>
          }
          <form-campo-marcar
            formControlName="pacote"
            formCampoFormulario
            [labelsExtras]="['dataLancamento']"
            [opcoes]="dados().pacotes"
          />
        </form-linha>
      }
      @if (semServicos()) {
        <form-linha rotulo="Serviços">
          <p role="status">Nenhum serviço disponível para agendamento!</p>
          <form-campo-marcar formControlName="servicos" formCampoFormulario />
        </form-linha>
      } @else if (naoCarregados()) {
        <form-linha rotulo="Serviços">
          <p role="status">{{ SEM_CONEXAO }}</p>
          <form-campo-marcar formControlName="servicos" formCampoFormulario />
        </form-linha>
      } @else if (dados().agendas?.length) {
        @if (escolhas?.mostrarAgendas && dados().podeAgendar) {
          <div>
            <app-campo-servicos-agendamento
              formControlName="servicos"
              formCampoFormulario
              [agendas]="dados().agendas"
              [servicos]="dados().servicos"
              [valorServicos]="valor"
              [agendarSomenteComUmaAgenda]="
                estabelecimento?.agendamentos?.agendarSomenteComUmaAgenda ?? false
              "
              [quantidadeOpcoesServicos]="estabelecimento?.quantidadeOpcoesServicos ?? null"
            />
          </div>
        } @else {
          <form-linha rotulo="Serviços">
            @if (!escolhas?.servicos?.length) {
              <small formLinhaExtra>(Selecione um ou mais)</small>
            } @else if (valor) {
              <small formLinhaExtra>
                (Valor {{ valor | utilsFormatarValor: 'valor' : 'R$ ' }})
              </small>
            }
            <form-campo-marcar
              formControlName="servicos"
              formCampoFormulario
              [marcarSomenteUm]="false"
              [numeroMaximoItens]="estabelecimento?.quantidadeOpcoesServicos"
              [opcoes]="dados().servicos"
            />
          </form-linha>
        }
      }
    </ng-container>
  `,
})
export class SecaoServicosComponent {
  /**
   * Every view of the services binds the same control, servicos, and just one of them exists at a
   * time. The value lives in the group, so it outlasts a switch between views. The two views with
   * a notice keep the field too, without options.
   */
  readonly formulario = input.required<FormularioSolicitacao>();
  /**
   * The template uses the price only when mostrarValor is set and treats it as null otherwise. A
   * package with sessions shows its balance as a count, such as 3 de 10; one whose sessoes is zero
   * or missing shows amounts of money.
   */
  readonly dados = input.required<VisaoAgendeAgora>();

  /**
   * One empty list is enough, since a booking needs both an agenda and a service.
   */
  protected readonly semServicos = computed(() => {
    const { estabelecimento, agendas, servicos } = this.dados();
    // The strict comparison with 0 keeps loading apart from emptiness: for a null list the length
    // is undefined, so the result stays false. Agendas with one entry and services with none give
    // true. Without an establishment nothing is claimed.
    return !!estabelecimento && (agendas?.length === 0 || servicos?.length === 0);
  });
  /**
   * A live signal from the store, so the notice comes and goes with the connection without new
   * data in dados.
   */
  private readonly offline = inject(Store).selectSignal(InternetState.offline);
  /** This device never read them, and cannot now. */
  protected readonly naoCarregados = computed(() => {
    const { agendas, cidades, servicos } = this.dados();
    // One missing list is enough: offline with agendas read but services null gives true. Where
    // there are cities, their row is already on the screen and the notice is held back. The
    // template asks semServicos first, so with an establishment an empty list of agendas wins over
    // a missing list of services.
    return this.offline() && !cidades?.length && !(agendas && servicos);
  });
  /**
   * Templates reach members of the class but not imports of the module, so the constant is passed
   * on here.
   */
  protected readonly SEM_CONEXAO = SEM_CONEXAO;
}

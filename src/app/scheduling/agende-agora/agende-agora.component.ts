import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Store } from '@ngxs/store';
import { first, firstValueFrom, map, race, timer, type Observable, type Subscription } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { ErroRequisicao } from '../../core/data/request';
import { DeviceState } from '../../core/device/device.state';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { I18N } from '../../core/tokens';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { EstabelecimentosState } from '../../shell/states/estabelecimentos.state';
import { AgendamentosService } from '../agendamentos.service';
import { carregarConfirmacao, confirmarAgendamento } from '../modals';
import { CampoInformativosAgendamentoComponent } from '../widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { DadosAgendeAgora } from './dados-agende-agora';
import { SecaoClienteComponent } from './secao-cliente.component';
import { SecaoFidelizacaoComponent } from './secao-fidelizacao.component';
import { SecaoHorarioComponent } from './secao-horario.component';
import { SecaoServicosComponent } from './secao-servicos.component';
import { SecaoTermosComponent } from './secao-termos.component';
import type {
  AceitacaoTermosServicos,
  SolicitacaoAgendamento,
} from './solicitacao-agendamento.model';
import { prepararSolicitacao } from './solicitacao.rules';

/** For the list to tell about a booking whose answer was lost, before that is shown as a failure. */
const ESPERA_LISTA = 2_000;

/** A customer books: services, day and time on one page. */
@Component({
  selector: 'app-agende-agora',
  imports: [
    IMPORTS_FORMULARIO,
    AsyncPipe,
    CampoInformativosAgendamentoComponent,
    IonButton,
    IonContent,
    IonFooter,
    NavCabecalhoComponent,
    NavLinkDirective,
    SecaoClienteComponent,
    SecaoFidelizacaoComponent,
    SecaoHorarioComponent,
    SecaoServicosComponent,
    SecaoTermosComponent,
  ],
  providers: [DadosAgendeAgora],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agende-agora.component.html',
  styleUrl: './agende-agora.component.css',
})
export class AgendeAgoraComponent {
  private readonly store = inject(Store);
  private readonly modais = inject(ModaisService);
  private readonly i18n = inject(I18N);
  private readonly agendamentos = inject(AgendamentosService);
  private readonly comLoading = comLoading();
  private readonly dados = inject(DadosAgendeAgora);

  protected readonly formulario = this.dados.formulario;
  protected readonly usarCashback = this.dados.usarCashback;
  protected readonly dados$ = this.dados.dados$;

  /** One for all attempts: when only the answer was lost, the server knows the booking again. */
  private readonly id = inject(BancoDadosService).gerarNovoId();
  private readonly destroyRef = inject(DestroyRef);
  private respostaPerdida?: Subscription;

  constructor() {
    // Ahead of use: who loses the connection while choosing must still learn that nothing was booked.
    carregarConfirmacao().catch(() => undefined);
  }

  protected async agendar(): Promise<void> {
    if (this.comLoading.ocupado()) return;
    const solicitacao = prepararSolicitacao(
      this.formulario.getRawValue() as SolicitacaoAgendamento,
    );
    if (!(await confirmarAgendamento(this.modais, solicitacao))) return;

    this.respostaPerdida?.unsubscribe();
    const estabelecimento = solicitacao.estabelecimento!;
    const agendado = await this.comLoading('Realizando agendamento...', async () => {
      const { termosServicos, ...pedido } = solicitacao;
      await this.agendamentos
        .realizarAgendamento({
          ...pedido,
          ...(termosServicos === true && { termosServicos: this.registrarAceitacao() }),
          id: this.id,
          estabelecimento,
        })
        .catch(async (erro) => {
          const semResposta = erro instanceof ErroRequisicao;
          if (!semResposta || !(await this.apareceuLogo(estabelecimento))) throw erro;
        });
      return true;
    });
    if (agendado) await this.abrirMeusHorarios(estabelecimento);
    else this.aguardarAgendado(estabelecimento);
  }

  private apareceuLogo(estabelecimento: string): Promise<boolean> {
    const desistir$ = timer(ESPERA_LISTA).pipe(map(() => false));
    return firstValueFrom(race(this.apareceu(estabelecimento), desistir$));
  }

  private aguardarAgendado(estabelecimento: string): void {
    this.respostaPerdida = this.apareceu(estabelecimento)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.abrirMeusHorarios(estabelecimento));
  }

  /** A booking that was made although its answer was lost shows up among the customer's own. */
  private apareceu(estabelecimento: string): Observable<true> {
    return this.agendamentos.obterMeusHorarios(false, estabelecimento).pipe(
      first((horarios) => !!horarios?.some(({ id }) => id === this.id)),
      map(() => true),
    );
  }

  private async abrirMeusHorarios(estabelecimento: string): Promise<void> {
    const caminho = `/e/${estabelecimento}/a/meus-horarios`;
    await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho, nivel: -1 })));
  }

  private registrarAceitacao(): AceitacaoTermosServicos {
    return {
      dataAceitacao: this.i18n.obterHorarioAtual(),
      device: JSON.stringify(this.store.selectSnapshot(DeviceState.device)),
      localizacao: JSON.stringify(this.store.selectSnapshot(EstabelecimentosState.localicacao)),
    };
  }
}

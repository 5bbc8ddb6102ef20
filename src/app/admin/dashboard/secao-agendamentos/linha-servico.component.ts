/*
 * Shows one service and, once it is opened, draws itself again for each specialisation, to any
 * depth. Which rows are open is not kept here but in a record of ids that the parent owns and that
 * each row hands on to the rows below it. A click changes that record, aberto follows from it, and
 * especializacoes then starts or drops the read of the children. Closed rows therefore read
 * nothing below them.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  type WritableSignal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { of, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { noEstabelecimentoAtual } from '../../../core/display/info-card';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { Servico } from '../../../core/establishment/servico.model';
import { InfoFidelizacaoComponent } from '../../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { InfoAgendasComponent } from '../../../scheduling/widgets/info-agendas.component';
import { BotaoLinhaComponent } from '../botao-linha.component';

/** A service, with its specialisations below it. */
@Component({
  selector: 'app-linha-servico',
  imports: [
    BotaoIconeDirective,
    BotaoLinhaComponent,
    InfoAgendasComponent,
    InfoFidelizacaoComponent,
    IonButton,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let s = servico();
    <div class="linha">
      <div class="texto">
        <strong [class]="s.publico ? 'publico' : 'apagado'">{{ s.nome }}</strong>
        <div>({{ s.duracao }}{{ s.valor | utilsFormatarValor: 'valor' : ' - R$ ' }})</div>
        <app-info-fidelizacao [info]="s.fidelizacao" />
        <app-info-agendas class="apagado" label="" separador=", " [agendas]="s.agendas" />
      </div>
      <div class="acoes">
        @if (s.possuiEspecializacaoAdmin) {
          <ion-button
            color="dark"
            [icone]="aberto() ? 'eye-off-outline' : 'eye-outline'"
            [nome]="'Especializações de ' + s.nome"
            [attr.aria-expanded]="aberto()"
            (click)="mostrarOcultar()"
          />
        }
        <app-botao-linha
          icone="git-branch-outline"
          nome="Adicionar especialização"
          [caminho]="url() + '/a/servicos/' + s.id + '/especializacao'"
        />
        <app-botao-linha icone="pencil" nome="Editar" [caminho]="url() + '/a/servicos/' + s.id" />
      </div>
    </div>
    @if (especializacoes()?.length) {
      <div class="filhos">
        @for (filho of especializacoes(); track filho.id) {
          <app-linha-servico [mostrar]="mostrar()" [servico]="filho" [url]="url()" />
        }
      </div>
    }
  `,
  styleUrl: '../painel.css',
  styles: `
    :host {
      display: block;
    }
    ion-button {
      --padding-start: 0;
      --padding-end: 0;
      width: 44px;
      margin: 0;
    }
  `,
})
export class LinhaServicoComponent {
  readonly servico = input.required<Servico>();
  /**
   * Start of the links of this row, handed on unchanged to the rows below.
   */
  readonly url = input.required<string>();
  /** Shared by all rows, which come and go with their list. */
  readonly mostrar = input.required<WritableSignal<Record<string, boolean>>>();

  private readonly estabelecimentos = inject(EstabelecimentosService);
  /**
   * Callers pass just the service id; the establishment comes in as the first argument of the
   * callback.
   */
  private readonly servicosFilhos = noEstabelecimentoAtual((e, id) =>
    this.estabelecimentos.obterServicos(e, id),
  );

  /**
   * The first call reads the input and the second the signal in it, so a new record and a click in
   * it both count. An id that is not in the record is closed.
   */
  protected readonly aberto = computed(() => !!this.mostrar()()[this.servico().id]);
  /**
   * The inner computed yields an id, not the service, so a new object for the same service does
   * not start the read again. switchMap leaves the old read when the row closes or shows another
   * service, and null then takes the children away. Until the first value comes the signal is
   * undefined, which the template takes for no children.
   */
  protected readonly especializacoes = toSignal(
    toObservable(computed(() => (this.aberto() ? this.servico().id : null))).pipe(
      switchMap((id) => (id ? this.servicosFilhos(id) : of(null))),
    ),
  );

  protected mostrarOcultar(): void {
    const { id } = this.servico();
    // The record is copied because a signal ignores an update that returns the same object. From
    // {} a first click on 's1' gives { s1: true }, a second { s1: false }, and other ids keep
    // their state.
    this.mostrar().update((mostrar) => ({ ...mostrar, [id]: !mostrar[id] }));
  }
}

/*
 * A form field whose value is a list of booking templates that can be added, edited, copied and
 * removed. Each change builds a new list from lista() and hands it to ordenar, which sorts it and
 * passes it on as the field's value. The templates are told apart by object identity, so a handler
 * must get the very object that stands in the list.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, copyOutline, createOutline, trashOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { abrirReceitaAgendamento } from '../../agenda/modals';
import type { ReceitaAgendamento } from '../../agenda/receita-agendamento.model';
import { ClientesService } from '../../clients/clientes.service';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { compararPor } from '../../core/utils/comparar';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { InfoPacoteComponent } from '../../finance/widgets/info-pacote.component';
import { ValueControl } from '../../forms/value-control';
import { InfoAgendasComponent } from '../../scheduling/widgets/info-agendas.component';
import { InfoInformativosAgendamentoComponent } from '../../scheduling/widgets/info-informativos-agendamento.component';
import { InfoServicosComponent } from '../../scheduling/widgets/info-servicos.component';

type Receitas = ReceitaAgendamento[];

/** What bookings are made from in bulk: templates, each written in the dialog of a booking. */
@Component({
  selector: 'app-campo-receita-servicos',
  imports: [
    BotaoIconeDirective,
    InfoAgendasComponent,
    InfoFidelizacaoComponent,
    InfoInformativosAgendamentoComponent,
    InfoPacoteComponent,
    InfoServicosComponent,
    IonButton,
    IonIcon,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-receita-servicos.component.html',
  styleUrl: './campo-receita-servicos.component.css',
})
export class CampoReceitaServicosComponent extends ValueControl<Receitas> {
  private readonly modais = inject(ModaisService);

  /** What a new template begins with. */
  readonly padrao = input<Partial<ReceitaAgendamento>>();

  private readonly estabelecimento = toSignal(inject(PermissoesService).estabelecimento$);
  /**
   * Kept as a map from id to name, as clientes looks names up for each template shown.
   */
  private readonly nomes = toSignal(
    inject(ClientesService)
      .obterOpcoesCliente()
      .pipe(map((opcoes) => new Map(opcoes.map(({ valor, label }) => [valor as string, label])))),
  );

  constructor() {
    super();
    // ion-icon finds these by name, so they have to be registered before the template is drawn.
    addIcons({ add, copyOutline, createOutline, trashOutline });
  }

  /**
   * usuario may be one id, a list or missing, and flat() makes a list of each: 'a' gives ['a'],
   * ['a', 'b'] stays as it is, undefined gives []. Until the names have arrived the text is empty.
   */
  protected clientes({ usuario }: ReceitaAgendamento): string {
    const nomes = this.nomes();
    return nomes
      ? [usuario ?? []]
          .flat()
          .map((id) => nomes.get(id) ?? '')
          .join(', ')
      : '';
  }

  /** @param receita none for a new one */
  protected async editar(receita?: ReceitaAgendamento): Promise<void> {
    // The establishment comes last in the spread, so the current one wins over what a template or
    // padrao holds.
    const { role, data } = await abrirReceitaAgendamento(this.modais, {
      ...(receita ?? this.padrao()),
      estabelecimento: this.estabelecimento()!,
    });
    // Closed with another role, or without data, the dialog leaves the list as it was.
    if (role === 'receita' && data) {
      // The edited template gives way to the dialog's result; for a new one receita is undefined
      // and nothing is filtered out. The list is read after the await, so changes made meanwhile
      // are kept.
      this.ordenar([...this.lista().filter((outra) => outra !== receita), data]);
    }
  }

  protected duplicar(receita: ReceitaAgendamento): void {
    // The copy must be an object of its own, or editing or removing one would take both. It is
    // shallow: nested values are shared until they are replaced.
    this.ordenar([...this.lista(), { ...receita }]);
  }

  protected remover(receita: ReceitaAgendamento): void {
    this.ordenar(this.lista().filter((outra) => outra !== receita));
  }

  private lista(): Receitas {
    // The field holds null when it has no templates; the handlers work on a list.
    return this.valor() ?? [];
  }

  private ordenar(receitas: Receitas): void {
    // Sorts in place, which leaves the field's current value alone because the callers pass arrays
    // they have just built.
    receitas.sort(compararPor('data', 'inicio', 'duracao'));
    // Removing the last template gives null rather than an empty list, the counterpart of lista().
    this.mudar(receitas.length ? receitas : null);
  }
}

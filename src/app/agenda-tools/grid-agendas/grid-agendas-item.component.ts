/*
 * Draws what one cell of the grid holds and opens the dialogs behind its buttons. The grid hands
 * in the value and the column through agInit and refresh; the items go into a signal for the
 * template, while the establishment and the column are kept in a plain field for the handlers. The
 * handlers change no items themselves: a cell shows something new when the grid calls refresh with
 * another value.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import type { ICellRendererAngularComp } from 'ag-grid-angular';
import type { ICellRendererParams } from 'ag-grid-community';
import { firstValueFrom } from 'rxjs';
import { abrirAgendamento, abrirExcecao, abrirRegistroAgendamento } from '../../agenda/modals';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';
import type { HorarioAgenda } from '../../scheduling/horario.model';
import type { Comanda } from '../../tabs/comanda.model';
import { abrirDetalheComanda } from '../../tabs/modals';
import { InfoComandaComponent } from '../../tabs/widgets/info-comanda.component';
import type { ColunaAgenda, ItemGrade } from './grid-agendas.rules';
import { LinhaAgendamentoComponent } from './linha-agendamento.component';

/**
 * What colunaGrade gives as cellRendererParams. The grid merges it into its own parameters, so
 * both arrive as one object.
 */
export interface ParametrosItem {
  /** The establishment. */
  e: string;
  coluna: ColunaAgenda;
}

/**
 * Both texts are shown on the action sheet and compared with its answer, so they must come from
 * the same constant.
 */
const EXTRA = 'Agendamento Extra';
const INDISPONIBILIZAR = 'Indisponibilizar';

/** A cell of the agenda grid: a button for each thing that happens then. */
@Component({
  selector: 'app-grid-agendas-item',
  imports: [InfoClienteComponent, InfoComandaComponent, LinhaAgendamentoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './grid-agendas-item.component.html',
  styleUrl: './grid-agendas-item.component.css',
})
export class GridAgendasItemComponent implements ICellRendererAngularComp {
  private readonly modais = inject(ModaisService);
  private readonly profissionais = inject(ProfissionaisService);

  protected readonly itens = signal<ItemGrade[]>([]);
  /**
   * Set by agInit before the cell can be clicked, so the handlers may read it without a check.
   */
  private parametros!: ParametrosItem;

  agInit(parametros: ICellRendererParams & ParametrosItem): void {
    this.refresh(parametros);
  }

  /**
   * True tells the grid that this component took the new value; with false it would be destroyed
   * and made again. The value is undefined where the column has nothing at that time, and becomes
   * an empty list.
   */
  refresh({ e, coluna, value }: ICellRendererParams & ParametrosItem): boolean {
    this.parametros = { e, coluna };
    this.itens.set(value ?? []);
    return true;
  }

  protected async opcoesExtra(): Promise<void> {
    // A sheet closed without a choice matches neither text, and nothing happens.
    const opcao = await this.modais.mostrarActionSheet([EXTRA, INDISPONIBILIZAR]);
    if (opcao === EXTRA) await this.agendar();
    if (opcao === INDISPONIBILIZAR) this.ajustarExcecoes({});
  }

  /** @param livre without one, the time is still to be chosen */
  protected async agendar(livre?: HorarioAgenda): Promise<void> {
    // Taken before the first await, so that a refresh while the permission is being asked for
    // cannot put another column under this booking.
    const { e, coluna } = this.parametros;
    // The first answer decides; a later change of the permission does not reach a dialog that is
    // already open.
    const pode = await firstValueFrom(
      this.profissionais.possuiPermissaoAgendamento(
        PermissoesProfissional.agendaPodeAgendarHorarios,
        coluna.agenda,
      ),
    );
    if (!pode) {
      return this.modais.alerta(
        'Você não possui permissão para realizar esta operação!',
        'Permissão',
      );
    }
    await abrirAgendamento(this.modais, {
      estabelecimento: e,
      agendas: [coluna.agenda],
      data: coluna.data,
      inicio: livre?.horario,
    });
  }

  /** Changes what was opened or blocked; else blocks hours. */
  protected ajustarExcecoes({ excecao }: { excecao?: ExcecaoAgenda }): void {
    const { e, coluna } = this.parametros;
    const { agenda, data } = coluna;
    // A new entry starts as blocked time, an existing one keeps what it was.
    const disponivel = excecao?.disponivel ?? false;
    void abrirExcecao(this.modais, { e, agenda, data, excecao, disponivel });
  }

  /** Live: what is changed there is seen there. */
  protected abrir(agendamento: string): void {
    void abrirRegistroAgendamento(this.modais, agendamento, true);
  }

  protected detalheComanda(comanda: Comanda): void {
    void abrirDetalheComanda(this.modais, comanda);
  }
}

/*
 * Creates, moves or deletes a holiday and offers to delete the bookings of that day with it.
 * Saving first gathers facts from the server, then asks the user, and only then writes, so a
 * failed check or a taken date stops it before anything has changed. The day is also the record's
 * key, which is why the stored day is passed along: the service needs it to tell a move from a
 * plain edit.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import type { Feriado } from '../../../core/establishment/servico.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { FormCampoDataComponent } from '../../../forms/form-campo-data/form-campo-data.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { PagamentosExcluidosService } from '../../../scheduling/pagamentos-excluidos.service';
import { FeriadosService } from '../feriados.service';

/** A day on which the establishment is closed; its bookings may go with it. */
@Component({
  selector: 'app-feriados',
  imports: [FormCampoDataComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './feriados.component.html',
})
export class FeriadosComponent extends TelaEdicao<Feriado> {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly feriados = inject(FeriadosService);
  private readonly pagamentos = inject(PagamentosExcluidosService);

  readonly formulario = new FormGroup({
    data: new FormControl<string | null>(null, Validators.required),
    nome: new FormControl<string | null>(null, Validators.required),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    feriado: this.lerRegistro('data', (data) =>
      this.estabelecimentos.obterFeriado(this.estabelecimento, data),
    ),
    pedidos: inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.restaurantes),
  });

  /**
   * Answering no to the question about bookings does not cancel the save: the holiday is still
   * written and the bookings stay.
   */
  protected async salvar() {
    const feriado = this.registro();
    // The three lookups share one loading message and run one after another. obterAgendamentos
    // throws when the device is offline or the answer takes longer than five seconds.
    const achados = await this.comLoading('Verificando agendamentos...', async () => {
      const agendamentos = await this.feriados.obterAgendamentos(
        this.estabelecimento!,
        feriado.data,
      );
      // Throws if the day already belongs to another holiday. For a new one guardado() has no
      // data, so the earlier day is undefined; when the day has not changed the check returns
      // without reading.
      await this.feriados.conferirDia(feriado, this.guardado()?.data);
      const pagos = await this.pagamentos.consultar(agendamentos.map(({ id }) => id));
      return { agendamentos, pagos };
    });
    // With no result from the lookups there is nothing reliable to ask about, so the save ends
    // here.
    if (!achados) return;
    const { agendamentos, pagos } = achados;
    const total = agendamentos.length;
    // With a total of 0 this holds the plural text, but it is never shown, as the check on total
    // below comes first.
    const pergunta =
      total === 1
        ? 'Existe 1 agendamento nesta data, deseja excluir este agendamento também?'
        : `Existem ${total} agendamentos nesta data, deseja excluir estes agendamentos também?`;
    // The payments' own warning is appended to the question, so the user decides knowing about
    // both.
    const excluir = total > 0 && (await this.modais.confirmacao(pergunta + pagos.aviso, 'Atenção'));
    // If the day was changed, the service saves the new record and removes the old day's in the
    // same call. An empty list leaves the bookings alone, and the progress message is given only
    // when some are to be deleted.
    await this.salvarRegistro(
      (_, feriado) =>
        this.feriados.salvar(
          feriado,
          this.guardado()?.data,
          excluir ? agendamentos : [],
          pagos.aoExcluir,
        ),
      excluir ? `Excluindo (${total} / ${total})...` : undefined,
    );
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Feriado?', (data) =>
      this.estabelecimentos.excluirFeriado(this.estabelecimento, data),
    );
  }
}

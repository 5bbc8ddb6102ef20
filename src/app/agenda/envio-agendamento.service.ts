import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { type EdicaoDialogo, EdicoesRecusadas } from '../core/data/edicoes-recusadas';
import { ModaisService } from '../core/dialogs/modais.service';
import { diaMes } from '../core/format/dates';
import { comLimite } from '../core/utils/com-limite';
import type { Agendamento } from '../scheduling/agendamento.model';
import { abrirRegistroAgendamento } from './modals';

const ESPERA_CLIENTE = 5_000;

/** Saves bookings. When one is refused that nobody looks at any more, the staff is told which it was. */
@Injectable({ providedIn: 'root' })
export class EnvioAgendamentoService {
  private readonly clientes = inject(ClientesService);
  private readonly edicoes = inject(EdicoesRecusadas);
  private readonly modais = inject(ModaisService);

  /** @param abrir brings back the dialog with what was entered */
  salvar<R>(
    agendamento: Partial<Agendamento>,
    abrir: EdicaoDialogo['abrir'],
    gravar: () => Promise<R>,
  ): Promise<R> {
    return this.edicoes.enviar({ titulo: () => this.nomear(agendamento), abrir }, gravar);
  }

  /** @param perdido what is not as it should be when this is refused, as a sentence */
  mudar<R>(
    agendamento: Partial<Agendamento>,
    perdido: string,
    gravar: () => Promise<R>,
  ): Promise<R> {
    const titulo = () => this.nomear(agendamento);
    const abrir = () => abrirRegistroAgendamento(this.modais, agendamento.id!);
    const pergunta = `${perdido} Deseja ver o agendamento?`;
    return this.edicoes.enviar({ titulo, abrir, pergunta }, gravar);
  }

  private async nomear({ usuario, cliente, data, inicio }: Partial<Agendamento>): Promise<string> {
    const ficha =
      usuario &&
      (await comLimite(firstValueFrom(this.clientes.obterCliente(usuario)), ESPERA_CLIENTE, null));
    const nome = (ficha || cliente)?.nome ?? 'Agendamento';
    return `${nome}, ${diaMes(data!)} às ${inicio}`;
  }
}

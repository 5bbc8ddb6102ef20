import { effect, inject, Injectable, signal, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
import { filter, of, switchMap } from 'rxjs';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type { RespostaInformativo } from '../../core/establishment/servico.model';
import { FormatarDados } from '../../core/format/formatar-dados';
import { copiar } from '../../core/utils/copiar';
import { escolha, valoresGravados } from '../../forms/escolha';
import type { EtapaAgendamento } from '../../scheduling/agendamento.model';
import type { ServicoEscolhido } from '../../scheduling/horario.model';
import type { AgendamentoInicial } from '../modals';
import type { ReceitaAgendamento } from '../receita-agendamento.model';
import type { ValoresFormulario } from './montar-agendamento.rules';
import { agendasDaPermissao } from './servicos-etapas.rules';

const texto = () => new FormControl<string | null>(null);
const obrigatorio = () => new FormControl<string | null>(null, Validators.required);

function criarFormulario() {
  return new FormGroup({
    data: obrigatorio(),
    /** A free time of the list, or what was typed. */
    inicio: escolha<string>(null, Validators.required),
    termino: obrigatorio(),
    duracao: obrigatorio(),
    servicos: escolha<string[]>(null, Validators.required),
    etapas: new FormControl<EtapaAgendamento[] | null>(null),
    informativos: new FormControl<RespostaInformativo[] | null>(null),
    /** One for each service, under its id. */
    valores: new FormRecord<FormControl<number | null>>({}),
    fidelizacao: new FormGroup({ pontos: new FormControl<number | null>(null) }),
    comanda: escolha<string>(),
    cadastrado: escolha<'sim' | 'nao'>('sim'),
    /** Several for what bookings are made from in bulk. */
    usuario: escolha<string | string[]>(),
    cliente: new FormGroup({ nome: texto(), telefone: texto(), pet: texto() }),
    pet: escolha<string>(),
    pacote: escolha<string>(),
    extras: new FormGroup({ nomePessoa: texto() }),
    dataSituacaoPagamento: new FormControl<Date | null>(null),
  });
}

/**
 * The form of a booking, and the booking that it was opened with. The parts of the dialog share it: the client, the
 * services, the free times, and the values, each of which knows only those before it.
 */
@Injectable()
export class FormularioAgendamento {
  private readonly formatar = inject(FormatarDados);
  private readonly profissionais = inject(ProfissionaisService);

  readonly formulario = criarFormulario();
  readonly campos = this.formulario.controls;

  readonly inicial = signal<AgendamentoInicial | ReceitaAgendamento | null>(null);
  /** What bookings are made from in bulk, not a booking. */
  readonly receita = signal(false);
  /** From the press on "Salvar" until it has settled: what arrives meanwhile changes nothing any more. */
  readonly enviando = signal(false);

  /** Unknown for a moment. Who may only look at a stored booking finds the form locked. */
  readonly podeAlterar = toSignal(
    toObservable(this.inicial).pipe(
      filter((inicial) => !!inicial),
      switchMap(({ id, agendas, etapas }) =>
        id
          ? this.profissionais.possuiPermissaoAgendamento(
              PermissoesProfissional.agendaPodeAgendarHorarios,
              agendasDaPermissao(agendas, etapas),
            )
          : of(true),
      ),
    ),
  );

  private readonly podeAlterarPagamento = toSignal(
    this.profissionais.possuiPermissao(PermissoesProfissional.agendaPodeAtualizarSituacaoPagamento),
  );

  constructor() {
    effect(() => {
      if (this.podeAlterar() === false) untracked(() => this.formulario.disable());
    });
    effect(() => {
      if (this.podeAlterarPagamento() !== false) return;
      untracked(() => this.campos.dataSituacaoPagamento.disable());
    });
  }

  abrir(agendamento: AgendamentoInicial | ReceitaAgendamento, receita: boolean): void {
    this.receita.set(receita);
    this.inicial.set(agendamento);
    // The services are found in the catalogue first; the values follow them.
    const { servicos: _, valores: _valores, duracao, ...campos } = copiar(agendamento);
    this.formulario.patchValue({
      ...campos,
      cadastrado: agendamento.usuario || !agendamento.cliente ? 'sim' : 'nao',
      etapas: agendamento.etapas?.length ? agendamento.etapas : null,
      cliente: agendamento.cliente ?? {},
      extras: agendamento.extras ?? {},
      fidelizacao: agendamento.fidelizacao ?? {},
      dataSituacaoPagamento: this.formatar.anyToDate(agendamento.dataSituacaoPagamento),
      // Last: an end that is put in makes a duration of its own.
      duracao: duracao ?? null,
    });
  }

  get servicos(): ServicoEscolhido[] {
    return (this.campos.servicos.value ?? []) as ServicoEscolhido[];
  }

  /** As it would be stored: choices as plain values, disabled fields included. */
  valores(): ValoresFormulario {
    return copiar(valoresGravados(this.formulario)) as unknown as ValoresFormulario;
  }
}

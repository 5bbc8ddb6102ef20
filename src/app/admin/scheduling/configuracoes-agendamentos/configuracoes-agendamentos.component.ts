/*
 * Edits the booking settings kept on the establishment's own record. What is read passes through
 * comPadroes before it reaches the form, so settings that were never stored show their defaults.
 * Users who are not general administrators get the platform's settings locked. Saving updates the
 * same establishment, with its id added to the form's values.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { tap } from 'rxjs';
import {
  OpcoesRegraExibicaoProntuariosAvaliacoes,
  OpcoesRegraPagamentoAgendas,
  OpcoesRegraTotalizadores,
  OpcoesSituacoesAgendamento,
  type RegraExibicaoProntuariosAvaliacoes,
  type RegraPagamentoAgendas,
  type RegraTotalizadores,
  type SituacoesAgendamento,
} from '../../../core/enums/agendamento';
import {
  type MostrarBotaoAgendeAgora,
  OpcoesMostrarBotaoAgendeAgora,
} from '../../../core/enums/estabelecimento';
import { OpcoesSimNao } from '../../../core/enums/geral';
import type { Estabelecimento } from '../../../core/establishment/estabelecimento.model';
import {
  CONFIG_DA_PLATAFORMA,
  configPadraoAgendamentos,
} from '../../../core/establishment/estabelecimento.rules';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { Validadores } from '../../../forms/validadores';
import { LinhaDuracaoComponent } from '../linha-duracao.component';
import { comPadroes } from './configuracoes.rules';

/**
 * Taken from the same defaults that comPadroes uses, so an untouched form and a record without
 * labels show the same texts.
 */
const { labelBtnAgendeAgora, labelBtnMeusHorarios, labelBtnMarcarHorario } =
  configPadraoAgendamentos.agendamentos;

/** How customers book at the establishment, and how its agenda counts. */
@Component({
  selector: 'app-configuracoes',
  imports: [
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
    LinhaDuracaoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './configuracoes-agendamentos.component.html',
})
export class ConfiguracoesAgendamentosComponent extends TelaEdicao<Estabelecimento> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  protected readonly simNao = OpcoesSimNao;
  protected readonly mostrarBotao = OpcoesMostrarBotaoAgendeAgora;
  protected readonly situacoes = OpcoesSituacoesAgendamento;
  protected readonly totalizadores = OpcoesRegraTotalizadores;
  protected readonly pagamentos = OpcoesRegraPagamentoAgendas;
  protected readonly exibicoes = OpcoesRegraExibicaoProntuariosAvaliacoes;

  /**
   * The names of the controls, and the nesting under agendamentos, match the stored record, so
   * values pass between the two without being mapped. A control that is renamed loses its stored
   * value. Validators.required rejects null and empty text but accepts 0 and false, so zero hours
   * and "no" are valid answers. The name is disabled because it is shown for orientation only, and
   * Angular leaves disabled controls out of a group's value.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>({ value: null, disabled: true }),
    agendamentos: new FormGroup({
      labelBtnAgendeAgora: new FormControl<string | null>(labelBtnAgendeAgora),
      labelBtnMeusHorarios: new FormControl<string | null>(labelBtnMeusHorarios),
      labelBtnMarcarHorario: new FormControl<string | null>(labelBtnMarcarHorario),
      agendarSomenteComUmaAgenda: escolha<boolean>(false),
      notificarProfissionaisInternamente: escolha<boolean>(false),
      registrarPagamentoAutomaticamente: escolha<boolean>(false),
      intervaloEntreAgendamentos: new FormControl<string | null>(null, Validadores.horasMinutos),
      regraTotalizadores: escolha<RegraTotalizadores>(),
      regraPagamentoAgendas: escolha<RegraPagamentoAgendas>(),
      regraExibicaoProntuariosAvaliacoes: escolha<RegraExibicaoProntuariosAvaliacoes>(),
    }),
    mostrarValor: escolha<boolean>(null, Validators.required),
    mostrarAgendas: escolha<boolean>(null, Validators.required),
    horasAntecedenciaAgendamento: new FormControl<number | null>(0, Validators.required),
    mostrarBotaoCancelamento: new FormControl<number | boolean | null>(6, Validators.required),
    limiteAgendamentosConfirmacaoAutomatica: new FormControl<number | null>(
      null,
      Validators.required,
    ),
    mostrarBotaoAgendeAgora: escolha<MostrarBotaoAgendeAgora>(null, Validators.required),
    mostrarMesTodoCalendario: escolha<boolean>(false, Validators.required),
    quantidadeOpcoesServicos: new FormControl<number | null>(null),
    fatorHorariosAgenda: new FormControl<string | null>(null, [
      Validators.required,
      Validadores.duracao,
    ]),
    situacoesUtilizadas: escolha<SituacoesAgendamento[]>(),
    situacoesRealizacao: escolha<SituacoesAgendamento[]>(),
    situacoesCobranca: escolha<SituacoesAgendamento[]>(),
  });

  /**
   * Both reads feed the screen, but the permission also acts on the form: when it emits false, the
   * fields named in CONFIG_DA_PLATAFORMA are locked. The lock sits in a tap, so it happens when
   * dados$ is subscribed to, not when the component is created.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    estabelecimento: this.lerDoEstabelecimento((id) =>
      this.estabelecimentos.obterEstabelecimento(id),
    ),
    administradorGeral: inject(PermissoesService)
      .possuiPermissaoAdministradorGeral()
      .pipe(tap((sim) => sim || this.bloquear(...CONFIG_DA_PLATAFORMA))),
  });

  /**
   * Fills gaps at the top level only. A stored agendamentos map replaces the default map as a
   * whole, so a label missing inside it stays missing. A value stored as null stays null. For
   * mostrarBotaoCancelamento an old true becomes the default number of hours and an old false
   * becomes 0, which is why its control starts out accepting booleans but shows a number once
   * loaded.
   */
  protected override paraFormulario(estabelecimento: Estabelecimento) {
    return comPadroes(estabelecimento);
  }

  protected salvar() {
    // The id is written after the spread, so it wins over one in the settings. The assertion
    // relies on an establishment being selected by the time of saving.
    return this.salvarRegistro((config) =>
      this.estabelecimentos.atualizarEstabelecimento({ ...config, id: this.estabelecimento! }),
    );
  }
}

/*
 * Edits one agenda and deactivates it after telling the user what would end with it. The loaded
 * data also shapes the form: the establishment's icon stands in for an absent photo, and its
 * number of cities decides whether a city is required. Saving hands the agenda to AgendasService.
 * Deactivating first gathers agendas, services and coming visits, lets agendas.rules turn them
 * into a question, and then asks it through the base class. That gathering has a limit, so a slow
 * answer falls back to the plain question.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { combineLatest, firstValueFrom, map, type Observable, of, switchMap, tap } from 'rxjs';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import type { Agenda } from '../../../core/establishment/agenda.model';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { Imagem } from '../../../core/files/imagem.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { comLimite } from '../../../core/utils/com-limite';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { exigir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { Validadores } from '../../../forms/validadores';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { CidadesService } from '../../../platform/cidades.service';
import { ConsultasAgendamentosService } from '../../../scheduling/consultas-agendamentos.service';
import { DivisaoComissaoComponent } from '../divisao-comissao.component';
import { LinhaDuracaoComponent } from '../linha-duracao.component';
import { perguntaDesativar, servicosSemAgenda } from './agendas.rules';

/**
 * Limit handed to comLimite for the reads that come before the deactivation question.
 */
const LIMITE_LEITURA = 5_000;
/**
 * Both ends are allowed, and an empty field passes too, because Angular's min and max ignore null.
 * Both commission fields share these rules.
 */
const percentual = [Validators.min(0), Validators.max(100)];

/** A professional, a room or a piece of equipment whose time is booked. */
@Component({
  selector: 'app-agendas',
  imports: [
    ArqCampoImagemComponent,
    DivisaoComissaoComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
    LinhaDuracaoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agendas.component.html',
})
export class AgendasComponent extends TelaEdicao<Agenda> {
  private readonly agendas = inject(AgendasService);
  private readonly cidades = inject(CidadesService);
  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly permissoes = inject(PermissoesService);

  /**
   * A new agenda starts with size 30, one booking at a time, visible and active. Zero is a valid
   * size, but fewer than one parallel booking is not.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    foto: new FormControl<Imagem | null>(null, Validators.required),
    cidade: escolha<string>(),
    tamanhoAgenda: new FormControl<number | null>(30, [Validators.required, Validators.min(0)]),
    atendimentosParalelos: new FormControl<number | null>(1, [
      Validators.required,
      Validators.min(1),
    ]),
    mostrarValor: escolha<boolean>(),
    fatorHorariosAgenda: new FormControl<string | null>(null, Validadores.duracao),
    intervaloEntreAgendamentos: new FormControl<string | null>(null, Validadores.horasMinutos),
    comissaoEstabelecimento: new FormControl<number | null>(null, percentual),
    comissaoPedidos: new FormControl<number | null>(null, percentual),
    oculta: escolha<boolean>(false, Validators.required),
    ordem: new FormControl<number | null>(null),
    ativa: new FormControl(true),
  });

  /**
   * valueChanges does not emit the value a control already has, so the signal needs null to start
   * from.
   */
  protected readonly comissao = toSignal(
    this.formulario.controls.comissaoEstabelecimento.valueChanges,
    { initialValue: null },
  );
  /**
   * The agenda entry emits a pair, the record and its establishment, and not the record alone.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    agenda: combineLatest([
      this.lerRegistro('agenda', (id) => this.agendas.obterAgenda(id)),
      this.agendas.objEstabelecimento$,
    ]).pipe(
      tap(([, estabelecimento]) => {
        const { foto } = this.formulario.controls;
        // Runs after both reads have emitted, and a photo already in the form is kept. Without an
        // icon the required photo stays empty for the user to fill in.
        if (!foto.value && estabelecimento?.icone) this.completar({ foto: estabelecimento.icone });
      }),
    ),
    /** Those to choose from; none for an establishment with a single one. */
    cidades: this.agendas.objEstabelecimento$.pipe(
      map((estabelecimento) => estabelecimento?.cidades ?? []),
      tap(({ length }) => exigir(this.formulario.controls.cidade, length > 1)),
      switchMap((ids) => (ids.length > 1 ? this.cidades.obterTodasOpcoesCidades(ids) : of(null))),
    ),
    valoresVisiveis: this.agendas.mostrarValorServicos(),
    pedidos: this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
    administradorGeral: this.permissoes.possuiPermissaoAdministradorGeral(),
  });

  protected salvar() {
    return this.salvarRegistro((agenda) => this.agendas.salvarAgenda(agenda));
  }

  protected async desativar() {
    // Presumes a stored agenda: on a new one there is no id to read here.
    const { id } = this.guardado()!;
    // firstValueFrom takes the first combined answer and then unsubscribes, so later changes do
    // not alter a question that is already being asked. The third argument of comLimite is the
    // fallback, a question without services or visits.
    const pergunta = await this.comLoading('Verificando...', () =>
      comLimite(firstValueFrom(this.oQueTermina(id)), LIMITE_LEITURA, perguntaDesativar([], 0)),
    );
    // A null or undefined result still gets the plain question, so deactivating is not done
    // without asking.
    return this.excluirRegistro(
      pergunta ?? perguntaDesativar([], 0),
      (agenda) => this.agendas.desativarAgenda(agenda),
      'Desativando...',
    );
  }

  /**
   * Emits once the three reads have each answered. The ids of the agendas become strings because
   * servicosSemAgenda compares them with the string ids stored in the services. The agenda to be
   * deactivated may still be among them, since that function takes it out itself.
   */
  private oQueTermina(agenda: string): Observable<string> {
    return combineLatest([
      this.agendas.obterOpcoesAgenda(),
      this.estabelecimentos.obterTodasOpcoesServicos(this.estabelecimento),
      this.consultas.contarProximos(this.estabelecimento, agenda),
    ]).pipe(
      map(([ativas, servicos, visitas]) =>
        perguntaDesativar(
          servicosSemAgenda(
            agenda,
            ativas.map(({ valor }) => String(valor)),
            servicos,
          ),
          visitas,
        ),
      ),
    );
  }
}

import { inject, Injectable } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  firstValueFrom,
  map,
  of,
  switchMap,
  type Observable,
} from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { RecordService } from '../core/data/record-service';
import { LocalStorage } from '../core/device/local-storage';
import { comLoading } from '../core/dialogs/com-loading';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { FormatoFidelizacao } from '../core/enums/fidelizacao';
import { FormatarDados } from '../core/format/formatar-dados';
import { restoReais } from '../core/format/money';
import { PermissoesService } from '../core/identity/permissoes.service';
import { comLimite } from '../core/utils/com-limite';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type {
  ConfigFidelizacao,
  PontuacaoFidelidade,
  RegraPontuacaoCliente,
} from './fidelizacao.model';

type Id = string | null | undefined;

/** A visit, as far as points are concerned. */
interface GastoPontos {
  usuario?: Id;
  fidelizacao?: { pontos?: number | null } | null;
}

/** The signed-in person's own statement, as kept on the device. */
interface ExtratoGuardado {
  e: string;
  cliente: string;
  registros: PontuacaoFidelidade[];
  dataAtualizacao: number;
}

const CHAVE_EXTRATO = 'fidelizacao';
const VALIDADE_EXTRATO = 60 * 60 * 1000;
/** On a weak connection the visit is saved without the answer: the server gives no more than there is. */
const LIMITE_SALDO = 4_000;

/** Points or cashback that clients of the current establishment earn and spend. The server counts them. */
@Injectable({ providedIn: 'root' })
export class FidelizacaoService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);
  private readonly localStorage = inject(LocalStorage);
  private readonly comLoading = comLoading();

  private readonly config = new RecordService<ConfigFidelizacao>('config');

  /** Emits at once, and whenever a statement on the screen is to be read again. */
  readonly releituras$ = new BehaviorSubject<void>(undefined);

  obterConfigFidelizacao(): Observable<ConfigFidelizacao | null> {
    return this.config.obter('fidelizacao');
  }

  salvarConfigFidelizacao(config: Partial<ConfigFidelizacao>) {
    return this.config.salvarEm('fidelizacao', config);
  }

  /** Null while the establishment has no loyalty programme. */
  @Memoizar()
  pontuarCliente(): Observable<RegraPontuacaoCliente | null> {
    const regra$ = combineLatest([
      this.obterConfigFidelizacao(),
      this.permissoes.possuiPermissaoEstabelecimento(false, true),
    ]).pipe(
      map(([config, funcionario]) => ({
        funcionario,
        apenasCliente: !!config?.apenasRegistrosCliente,
        cashback: config?.formato === FormatoFidelizacao.Cashback,
        percentual: config?.percentual,
      })),
    );
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades.fidelizacao).pipe(
      switchMap((habilitada) => (habilitada ? regra$ : of(null))),
      compartilhar(),
    );
  }

  /** @param cache an answer of the last hour will do */
  async consultarPontuacaoCliente(
    cliente: Id,
    cache = false,
  ): Promise<PontuacaoFidelidade[] | null> {
    if (!cliente) return null;
    try {
      const e = await firstValueFrom(this.permissoes.obterEstabelecimentoTela());
      const guardado = cache && (await this.localStorage.get<ExtratoGuardado>(CHAVE_EXTRATO));
      if (guardado && guardado.e === e && guardado.cliente === cliente) {
        const idade = Date.now() - guardado.dataAtualizacao;
        if (idade >= 0 && idade < VALIDADE_EXTRATO) return guardado.registros;
      }
      const registros = await firstValueFrom(
        this.api.consultar<PontuacaoFidelidade[]>('/fidelizacao/pontuacao', {
          parametros: [cliente],
        }),
      );
      const proprio = (await this.permissoes.obterIdUsuarioLogin()) === cliente;
      if (registros && proprio) {
        const extrato = { e, cliente, registros, dataAtualizacao: Date.now() };
        await this.localStorage.set(CHAVE_EXTRATO, extrato);
      }
      return registros;
    } catch (erro) {
      console.error('consultarPontuacaoCliente', erro);
      return null;
    }
  }

  /**
   * Why the client can't spend what the staff takes off a visit; null when he can, or nobody can tell now.
   *
   * @param antes as it is stored: what was spent on it once is there for it again
   * @param resto to pay in money after that
   */
  async motivoSemPontos(
    { usuario, fidelizacao }: GastoPontos,
    antes: GastoPontos | null | undefined,
    resto: number | null,
  ): Promise<string | null> {
    const gastos = ({ fidelizacao }: GastoPontos) => Math.max(0, -(fidelizacao?.pontos ?? 0));
    const jaGastos = antes && antes.usuario === usuario ? gastos(antes) : 0;
    const aMais = restoReais(gastos({ fidelizacao }), jaGastos);
    if (aMais <= 0) return null;
    const cashback = (await firstValueFrom(this.pontuarCliente()))?.cashback;
    if (cashback && (resto ?? 0) < 0) return 'O cashback é maior do que o valor a pagar!';
    const extrato = await this.comLoading('Consultando saldo...', () =>
      comLimite(this.consultarPontuacaoCliente(usuario), LIMITE_SALDO, null),
    );
    const saldo = Math.max(0, extrato?.at(-1)?.saldo ?? 0);
    if (!extrato || aMais <= saldo) return null;
    const disponivel = cashback
      ? `R$ ${this.formatar.formatarValor(saldo, 'valor')} de cashback`
      : `${this.formatar.formatarValor(saldo, 'inteiro')} pontos`;
    return `O cliente tem somente ${disponivel}!`;
  }

  /** What the person has just booked, ordered or cancelled changes the balance. Offline the last one known stays. */
  async esquecerExtrato(): Promise<void> {
    if (this.permissoes.cache) return;
    await this.localStorage.remove(CHAVE_EXTRATO).catch((erro) => console.error(erro));
    this.releituras$.next();
  }

  /** What the client may spend at once; null where clients spend no cashback. */
  async consultarCashbackDisponviel(cliente: Id): Promise<{ saldo: number } | null> {
    if (!cliente) return null;
    try {
      const config = await firstValueFrom(this.obterConfigFidelizacao());
      const { utilizacaoCliente, limiteUtilizacaoPorVez: limite } = config?.cashback ?? {};
      if (config?.formato !== FormatoFidelizacao.Cashback || !utilizacaoCliente) return null;
      const resposta = await firstValueFrom(
        this.api.consultar<{ saldo: number }>('/fidelizacao/cashback', { parametros: [cliente] }),
      );
      return resposta && resposta.saldo > 0 && typeof limite === 'number'
        ? { saldo: Math.min(resposta.saldo, limite) }
        : resposta;
    } catch (erro) {
      console.error('consultarCashbackDisponviel', erro);
      return null;
    }
  }
}

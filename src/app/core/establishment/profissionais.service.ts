import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  of,
  switchMap,
  type Observable,
} from 'rxjs';
import { RecordService, type Editado } from '../data/record-service';
import { PermissoesProfissional } from '../enums/profissional';
import type { MembroEquipe } from '../identity/equipe.rules';
import { permissaoParaAgendas } from '../identity/permissoes.rules';
import { PermissoesService } from '../identity/permissoes.service';
import { compararTextos } from '../utils/comparar';
import { compartilhar } from '../utils/fluxos';
import { Memoizar } from '../utils/memoizar';
import type { Opcao } from '../utils/opcao.model';
import type { OpcaoAgenda } from './agenda.model';
import { agendasDoProfissional } from './agenda.rules';
import { AgendasService } from './agendas.service';
import type { Profissional } from './profissional.model';

/** The staff of the current establishment, and what the signed-in member may do in it. */
@Injectable({ providedIn: 'root' })
export class ProfissionaisService {
  private readonly permissoes = inject(PermissoesService);
  private readonly agendas = inject(AgendasService);

  private readonly profissionais = new RecordService<Profissional>('profissionais', {
    chave: 'usuario',
    ordem: (a, b) => compararTextos(a.nome, b.nome),
    opcao: (profissional) => this.opcaoProfissional(profissional),
    imagens: ['foto'],
  });

  readonly comparar = compararTextos;

  /** The signed-in member's own record; who is no professional has none, and the server isn't asked for it. */
  private readonly atual$ = combineLatest([
    this.permissoes.idUsuario$,
    this.permissoes.possuiPermissaoProfissionalEstabelecimento(),
  ]).pipe(
    switchMap(([usuario, profissional]) => this.obterProfissional(profissional ? usuario : null)),
  );

  /** The signed-in member, as the rules ask about him. */
  readonly membro$: Observable<MembroEquipe> = combineLatest([
    this.permissoes.possuiPermissaoEstabelecimento(true),
    this.atual$,
  ]).pipe(
    map(([administrador, atual]) => ({
      administrador,
      agendas: atual?.agendas ?? [],
      permissoes: atual?.permissoes ?? [],
    })),
  );

  /** Administrators may do everything. With `emitirFalso` off the answer comes only once it is yes. */
  @Memoizar()
  possuiPermissao(permissao: PermissoesProfissional, emitirFalso = true): Observable<boolean> {
    return this.permissoes.possuiPermissaoEstabelecimento(true).pipe(
      switchMap((administrador) =>
        administrador
          ? of(true)
          : this.atual$.pipe(map((atual) => !!atual?.permissoes?.includes(permissao))),
      ),
      distinctUntilChanged(),
      filter((possui) => possui || emitirFalso),
      compartilhar(),
    );
  }

  /** For an action on a booking: some have a permission of their own on the agendas of other members. */
  possuiPermissaoAgendamento(
    permissao: PermissoesProfissional,
    agendas: string | string[] | null | undefined,
  ): Observable<boolean> {
    return this.permissoes
      .possuiPermissaoAgendas(agendas)
      .pipe(switchMap((propria) => this.possuiPermissao(permissaoParaAgendas(permissao, propria))));
  }

  /** The agendas that the signed-in member may work on. A new list comes only when others are in it. */
  @Memoizar()
  obterOpcoesAgenda(
    incluirTodas = false,
    considerarPermissao = true,
    ativas = true,
  ): Observable<OpcaoAgenda[]> {
    return combineLatest([
      this.agendas.obterOpcoesAgenda(true, true, ativas),
      this.atual$,
      this.permissoes.possuiPermissaoEstabelecimento(true),
      considerarPermissao
        ? this.possuiPermissao(PermissoesProfissional.agendaPodeVisualizarTodasAgendas)
        : of(false),
    ]).pipe(
      map(([opcoes, atual, administrador, podeVerTodas]) =>
        agendasDoProfissional(opcoes, atual?.agendas ?? [], {
          veTodas: administrador || podeVerTodas,
          incluirTodas,
        }),
      ),
      distinctUntilChanged((a, b) => a === b, juntarIds),
      compartilhar(),
    );
  }

  /** For what agendas have earned: those that were deactivated since come last. */
  @Memoizar()
  obterOpcoesAgendaComDesativadas(): Observable<OpcaoAgenda[]> {
    return combineLatest([
      this.obterOpcoesAgenda(),
      this.obterOpcoesAgenda(false, true, false),
    ]).pipe(
      map(([ativas, desativadas]) => [
        ...ativas,
        ...desativadas.map((opcao) => ({ ...opcao, label: `${opcao.label} (desativada)` })),
      ]),
      compartilhar(),
    );
  }

  /** Not the choice of all agendas. */
  primeiraAgenda(opcoes: OpcaoAgenda[] | null | undefined): string | undefined {
    return opcoes?.map(({ valor }) => valor).find((valor) => valor !== true);
  }

  obterProfissionais(): Observable<Profissional[]> {
    return this.profissionais.obterTodos();
  }

  obterOpcoesProfissional(): Observable<Opcao[]> {
    return this.profissionais.obterOpcoes();
  }

  /** In the current establishment unless another is given. */
  obterProfissional(
    usuario: string | null | undefined,
    estabelecimento?: string | null,
  ): Observable<Profissional | null> {
    const onde = estabelecimento ? this.profissionais.em(estabelecimento) : this.profissionais;
    return onde.obter(usuario);
  }

  @Memoizar()
  obterOpcaoProfissional(usuario: string | null | undefined): Observable<Opcao | null> {
    return this.obterProfissional(usuario).pipe(
      map((profissional) => profissional && this.opcaoProfissional(profissional)),
      compartilhar(),
    );
  }

  opcaoProfissional({ usuario, nome, foto }: Profissional): Opcao<string> {
    return { valor: usuario, label: nome ?? '', avatar: foto };
  }

  salvarProfissional(profissional: Editado<Profissional>) {
    return this.profissionais.salvar(profissional);
  }

  excluirProfissional(usuario: string) {
    return this.profissionais.excluir(usuario);
  }
}

const juntarIds = (opcoes: OpcaoAgenda[]) => opcoes.map(({ valor }) => valor).join();

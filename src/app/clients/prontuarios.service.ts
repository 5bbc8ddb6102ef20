import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, map, type Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { comMudancas, SemServidor, type Escrita } from '../core/data/writes';
import { galeriaDoRegistro } from '../core/files/galeria.rules';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compararPor } from '../core/utils/comparar';
import { iguais } from '../core/utils/diff-objetos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import { ImagensClinicasService, type ComImagens } from './imagens-clinicas.service';
import type { ModeloProntuario, Prontuario } from './prontuario.model';
import { comTextoInteiro, mudancasTexto, semConteudo } from './prontuario.rules';
import { ESPERA_RESUMO, type RegistrosPorMes } from './registros-por-mes.rules';

type Id = string | null | undefined;

const LIMITE_CLIENTE = 50;
const TEXTO: (keyof Prontuario)[] = ['descricao', 'textos'];
const JA_ESCRITO =
  'Nada foi salvo, pois outra pessoa acabou de escrever este prontuário! Pressione Salvar novamente.';

/** What was done at the current establishment's appointments, and the texts that such records begin with. */
@Injectable({ providedIn: 'root' })
export class ProntuariosService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly imagens = inject(ImagensClinicasService);
  private readonly permissoes = inject(PermissoesService);

  private readonly prontuarios = new RecordService<Prontuario>('prontuariosAtendimento');
  private readonly modelos = new RecordService<ModeloProntuario>('modelosProntuariosAtendimento', {
    ordem: compararPor('nome'),
    opcao: ({ id, nome, descricao }) => ({ valor: id, label: nome, extras: { descricao } }),
  });

  readonly e$ = this.permissoes.estabelecimento$;
  /** Asks whoever shows the summary by month to read it again. */
  readonly atualizar$ = new BehaviorSubject<unknown>(null);

  /** @param id of the booking */
  obterProntuario(id: Id): Observable<Prontuario | null> {
    return this.prontuarios.obter(id).pipe(map((um) => um && comTextoInteiro(um)));
  }

  /** The latest first. */
  @Memoizar()
  obterProntuariosCliente(cliente: Id): Observable<Prontuario[]> {
    return this.prontuarios
      .obterTodos(
        onde('cliente', '==', cliente ?? ''),
        ordenar('data', 'desc'),
        limitar(LIMITE_CLIENTE),
      )
      .pipe(map((todos) => todos.map(comTextoInteiro)));
  }

  /**
   * The record of a booking, whose id it has. Rejects when a picture could not be taken; nothing is written then.
   *
   * @param guardado as it is stored by now: then only what differs is written, and what somebody else writes into another
   *   field at the same moment, or adds as a picture, stays. Without it, this one is the first, or is refused; offline
   *   nobody can tell, and it is added to what a colleague may have written.
   */
  async salvarProntuario(prontuario: ComImagens<Prontuario>, guardado?: Prontuario | null) {
    const registro = await this.preparar(prontuario, guardado);
    this.atualizarResumo();
    if (!guardado) {
      return this.permissoes.cache ? this.acrescentar(registro) : this.comecar(registro);
    }
    const campos = Object.keys({ ...guardado, ...registro }) as (keyof Prontuario)[];
    const mudados = campos.filter(
      (campo) => !TEXTO.includes(campo) && !iguais(registro[campo], guardado[campo]),
    );
    return this.prontuarios.atualizar(registro.id, {
      ...Object.fromEntries(mudados.map((campo) => [campo, registro[campo]])),
      ...mudancasTexto(registro.descricao, guardado),
    });
  }

  /**
   * Records of several bookings, all or none.
   *
   * @param outras what goes with them
   */
  async salvarProntuarios(
    prontuarios: readonly ComImagens<Prontuario>[],
    outras: readonly Escrita[] = [],
    aoAvancar?: (feitos: number, total: number) => void,
  ): Promise<true | null> {
    const escritas: Escrita[] = [];
    for (const prontuario of prontuarios) {
      const registro = await this.preparar(prontuario);
      escritas.push(this.prontuarios.paraSubstituir(registro.id, registro));
      aoAvancar?.(escritas.length, prontuarios.length);
    }
    this.atualizarResumo();
    return this.bancoDados.gravarTudo([...escritas, ...outras]);
  }

  /** The same text for other bookings, as writes for `gravarTudo`. Its pictures stay where they are. */
  paraCopiar(
    { imagens: _, textos: __, ...prontuario }: Prontuario,
    copias: readonly (Pick<Editado<Prontuario>, 'data' | 'usuario'> & { id: string })[],
  ): Escrita[] {
    this.atualizarResumo();
    return copias.map((copia) =>
      this.prontuarios.paraSalvar(copia.id, { ...prontuario, ...copia, imagens: null }),
    );
  }

  /** Of new pictures, under which they may be stored already. */
  idsEnviados(imagens: readonly object[]): string[] {
    return this.imagens.idsEnviados(imagens);
  }

  excluirProntuarios(ids: readonly string[]): Promise<true | null> {
    this.atualizarResumo();
    return this.bancoDados.gravarTudo(ids.map((id) => this.prontuarios.paraExcluir(id)));
  }

  /**
   * @param guardado as it is stored by now. Offline nobody can tell what a colleague has written into one that was begun so:
   *   then what is known of it goes, and the record itself once the server has said that nothing else is in it.
   */
  async excluirProntuario(id: string, guardado?: Prontuario | null): Promise<unknown> {
    this.atualizarResumo();
    if (!guardado?.textos || !this.permissoes.cache) return this.prontuarios.excluir(id);
    const { imagens } = guardado;
    const esvaziado = await this.prontuarios.atualizar(id, {
      ...mudancasTexto(null, guardado),
      ...(imagens && { imagens: comMudancas({}, Object.keys(imagens)) }),
    });
    if (esvaziado) void this.excluirVazio(this.prontuarios.paraExcluir(id));
    return esvaziado;
  }

  /** Null when the server could not answer, and while nobody is signed in. */
  consultarProntuariosMeses(cliente: Id): Observable<RegistrosPorMes | null> {
    return this.api.consultar<RegistrosPorMes>('/prontuarios', {
      parametros: [cliente],
      estabelecimento$: this.e$,
    });
  }

  obterModelos(): Observable<ModeloProntuario[]> {
    return this.modelos.obterTodos();
  }

  obterOpcoesModelos(): Observable<Opcao[]> {
    return this.modelos.obterOpcoes();
  }

  obterModelo(id: Id): Observable<ModeloProntuario | null> {
    return this.modelos.obter(id);
  }

  salvarModelo(modelo: Editado<ModeloProntuario>) {
    return this.modelos.salvar(modelo);
  }

  excluirModelo(id: string) {
    return this.modelos.excluir(id);
  }

  private async comecar(registro: Prontuario) {
    const primeiro = this.prontuarios.paraSubstituir(registro.id, registro);
    try {
      return await this.bancoDados.conferirEGravar<[Prontuario]>(
        [primeiro.caminho!],
        ([outro]) => (outro ? JA_ESCRITO : [primeiro]),
        { lancarSemServidor: true },
      );
    } catch (erro) {
      if (erro instanceof SemServidor) return this.acrescentar(registro);
      throw erro;
    }
  }

  /** Begins the record, or leaves one that is there as it is, and adds the text and the pictures. */
  private async acrescentar({ descricao, imagens, ...registro }: Prontuario) {
    const texto = this.bancoDados.gerarNovoId();
    const comecado = await this.prontuarios.salvar(registro);
    return (
      comecado &&
      this.prontuarios.atualizar(registro.id, {
        textos: comMudancas({ [texto]: descricao ?? '' }, [texto]),
        ...(imagens && {
          imagens: Array.isArray(imagens) ? imagens : galeriaDoRegistro(Object.values(imagens), {}),
        }),
      })
    );
  }

  private async excluirVazio(exclusao: Escrita): Promise<void> {
    await this.bancoDados.aguardarEnvio();
    await this.bancoDados.conferirEGravar<[Prontuario]>(
      [exclusao.caminho!],
      ([atual]) => (atual && semConteudo(atual) ? [exclusao] : []),
      { silencioso: true },
    );
  }

  private async preparar(
    { imagens, ...prontuario }: ComImagens<Prontuario>,
    guardado?: Pick<Prontuario, 'imagens'> | null,
  ): Promise<Prontuario> {
    const id = prontuario.id || this.bancoDados.gerarNovoId();
    const usuario = prontuario.usuario || (await this.permissoes.obterIdUsuarioLogin());
    const guardadas = await this.imagens.guardar(`prontuariosAtendimento/${id}`, imagens, guardado);
    return {
      ...prontuario,
      id,
      usuario,
      data: prontuario.data ?? this.bancoDados.dataServidor(),
      imagens: guardadas ?? null,
    };
  }

  private atualizarResumo(): void {
    setTimeout(() => this.atualizar$.next(null), ESPERA_RESUMO);
  }
}

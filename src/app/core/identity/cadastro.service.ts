/*
 * Reads and changes a person's own account by several routes. Changes of the profile go through
 * named server functions, all by way of executar, and a picture is stored before the function that
 * refers to it is called. The cards are a shared live query that follows the profile id in the
 * permissions; a new card goes through the API with the sign-in token, while a removal and a
 * message to the app act on the database directly.
 */
import { inject, Injectable } from '@angular/core';
import { distinctUntilChanged, firstValueFrom, map, type Observable, switchMap } from 'rxjs';
import { BancoDadosService } from '../data/banco-dados.service';
import { ImagensService } from '../files/imagens.service';
import type {
  AceitacaoTermos,
  Cadastro,
  CadastroEditado,
  Cartao,
  MensagemAplicativo,
  MudancasCadastro,
} from './cadastro.model';
import { PermissoesService } from './permissoes.service';
import type { Usuario } from './usuario.model';
import { juntarDiaMesAno, separarDiaMesAno } from '../utils/dia-mes-ano';
import { compartilhar } from '../utils/fluxos';
import { Memoizar } from '../utils/memoizar';
import type { Opcao } from '../utils/opcao.model';

/** What the end of a sign-up sends: the profile, and the identities that will lead to it. */
export interface NovoCadastro {
  /**
   * May come without an id; salvarCadastro then generates one.
   */
  usuario: CadastroEditado<Partial<Cadastro>>;
  telefone: Usuario;
  facebook?: Usuario;
  apple?: Usuario;
}

/** A person's own account at the back end. Its functions reject with a message for the person. */
@Injectable({ providedIn: 'root' })
export class CadastroService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);

  readonly separarDiaMesAno = separarDiaMesAno;
  readonly juntarDiaMesAno = juntarDiaMesAno;

  async salvarCadastro(dados: NovoCadastro): Promise<unknown> {
    // An empty id counts as none here. The id has to be settled before the upload, because the
    // picture's path contains it and the server function must receive the same one.
    const id = dados.usuario.id || this.bancoDados.gerarNovoId();
    const foto = await this.imagens.salvarImagem(`/usuarios/${id}`, dados.usuario.foto);
    // The id and the stored picture stand after the spread, so they replace what the form held,
    // such as a file that is not stored yet.
    return this.executar('salvarCadastro', { ...dados, usuario: { ...dados.usuario, id, foto } });
  }

  async atualizarCadastro({ foto, ...campos }: MudancasCadastro): Promise<unknown> {
    // The changes must carry the profile's id, since the picture's path is built from it.
    const salvar = () => this.imagens.salvarImagem(`/usuarios/${campos.id}`, foto);
    // An absent picture and a null one differ. With { id: '7', nome: 'Ana' } the value is false,
    // spreading it adds nothing, and the server gets no foto key. With { id: '7', foto: null }
    // salvarImagem is called and its result is sent as foto.
    const comFoto = foto !== undefined && { foto: await salvar() };
    return this.executar('atualizarCadastro', { ...campos, ...comFoto });
  }

  excluirCadastro(): Promise<unknown> {
    return this.executar('excluirCadastro', {});
  }

  salvarAceitacaoTermosUso(dados: { termosUso: AceitacaoTermos }): Promise<unknown> {
    return this.executar('salvarAceitacaoTermosUso', dados);
  }

  /** The saved cards; null while no profile is known. */
  @Memoizar()
  obterCartoes(): Observable<Cartao[] | null> {
    // Permissions can change while the person stays the same; distinctUntilChanged then keeps the
    // running query. When the id does change, switchMap drops the query of the previous person, so
    // those cards cannot arrive late.
    return this.permissoes.permissoes$.pipe(
      map((permissoes) => permissoes?.usuario),
      distinctUntilChanged(),
      switchMap((id) => this.bancoDados.obterDocs<Cartao>(id ? `/usuarios/${id}/cartoes` : null)),
      compartilhar(),
    );
  }

  /**
   * Null is passed on as null, so that an unknown profile stays distinct from a person with no
   * cards, who gets an empty list. The masked number becomes the label and is left out of the
   * extras.
   */
  @Memoizar()
  obterOpcoesCartoes(): Observable<Opcao<string, Omit<Cartao, 'id' | 'numero'>>[] | null> {
    return this.obterCartoes().pipe(
      map(
        (cartoes) =>
          cartoes?.map(({ id, numero, validade, titular, bandeira }) => ({
            valor: id,
            label: numero,
            extras: { validade, titular, bandeira },
          })) ?? null,
      ),
      compartilhar(),
    );
  }

  /** The saved card; without an `id`, or null, it was not saved. */
  async salvarCartao(cartao: Omit<Cartao, 'id'>): Promise<Cartao | null> {
    // Takes one value of the token for this call; the promise waits until token$ emits.
    const token = await firstValueFrom(this.permissoes.token$);
    return firstValueFrom(
      this.bancoDados.consultarApi<Cartao>('/cadastro/cartao', { token, cartao }),
    );
  }

  async excluirCartao(id: string): Promise<true | null> {
    // The path needs the profile id, so the first known permissions are awaited. With none,
    // nothing is removed and the answer is null.
    const permissoes = await firstValueFrom(this.permissoes.permissoes$);
    return permissoes
      ? this.bancoDados.removerValor(`/usuarios/${permissoes.usuario}/cartoes/${id}`)
      : null;
  }

  /** A message to the people behind the app; null when it was not sent. */
  enviarMensagemAplicativo(mensagem: MensagemAplicativo): Promise<unknown> {
    // Generated beforehand because it is both the last part of the path and a field of the
    // document. The fields after the spread win over any of the same name in the message.
    const id = this.bancoDados.gerarNovoId();
    return this.bancoDados.setarValor(`/mensagensAplicativo/${id}`, {
      ...mensagem,
      id,
      dataCadastro: this.bancoDados.dataServidor(),
      emailEnviado: false,
    });
  }

  /**
   * The promise settles with the first value of the call, and rejects if the call fails or ends
   * without a value.
   */
  private executar(funcao: string, params: object): Promise<unknown> {
    return firstValueFrom(this.bancoDados.executarFuncao(funcao, params));
  }
}

import { inject, Injectable } from '@angular/core';
import { concat, filter, map, of, switchMap, take, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { Conexao } from '../core/data/conexao';
import { limitar, onde, ordenar } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compararPor } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { ControleAnimal, Pet } from './pet.model';

type Id = string | null | undefined;

/** More than a screen shows. */
const PRIMEIROS = 50;

const ORDEM = compararPor<Pet>('nome', 'raca');

interface ListagemPets {
  pets: Pet[];
  /** False while some may still be missing. */
  completa: boolean;
}

/** The pets of the current establishment's clients, and what was done for their health. */
@Injectable({ providedIn: 'root' })
export class PetshopService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly permissoes = inject(PermissoesService);

  private readonly pets = new RecordService<Pet>('pets', {
    ordem: ORDEM,
    imagens: ['foto'],
  });
  private readonly controles = new RecordService<ControleAnimal>('pets/:pet/controleAnimal');

  readonly estabelecimento$ = this.permissoes.estabelecimento$.pipe(filter((id) => !!id));
  /** Profile of the signed-in person. */
  readonly usuario$ = this.permissoes.idUsuario$;

  /** All of them, or those that a client looks after. */
  @Memoizar()
  obterPets(responsavel?: Id): Observable<Pet[]> {
    return responsavel
      ? this.pets.obterTodos(onde('responsaveis', 'array-contains', responsavel))
      : this.pets.obterTodos();
  }

  /**
   * All of them. The first time thousands take many seconds to arrive: until then the first ones. Later the device has
   * them all.
   */
  obterListagemPets(): Observable<ListagemPets> {
    const primeiros$ = this.pets.obterTodos(ordenar('nome'), limitar(PRIMEIROS)).pipe(
      take(1),
      filter((pets) => pets.length > 0),
      map((pets) => ({ pets, completa: false })),
    );
    const ler = (caminho: string, cache: boolean) =>
      this.bancoDados
        .obterDocs<Pet>(caminho, [], cache)
        .pipe(map((pets) => ({ pets: [...pets!].sort(ORDEM), completa: true })));
    return this.estabelecimento$.pipe(
      map((e) => `/estabelecimentos/${e}/pets`),
      switchMap((caminho) =>
        this.bancoDados
          .foiLida(caminho)
          .pipe(
            switchMap((lida) =>
              lida || !this.conexao.online
                ? ler(caminho, true)
                : concat(primeiros$, ler(caminho, false)),
            ),
          ),
      ),
    );
  }

  @Memoizar()
  obterOpcoesPets(responsavel?: Id): Observable<Opcao[]> {
    return this.obterPets(responsavel).pipe(
      map((pets) => pets.map(opcaoPet)),
      compartilhar(),
    );
  }

  /** Those of the signed-in person; null while nobody is signed in. */
  @Memoizar()
  obterMeusPets(): Observable<Pet[] | null> {
    return this.usuario$.pipe(
      switchMap((usuario) => (usuario ? this.obterPets(usuario) : of(null))),
    );
  }

  @Memoizar()
  obterOpcoesMeusPets(): Observable<Opcao[] | null> {
    return this.usuario$.pipe(
      switchMap((usuario) => (usuario ? this.obterOpcoesPets(usuario) : of(null))),
    );
  }

  obterPet(id: Id): Observable<Pet | null> {
    return this.pets.obter(id);
  }

  /** Whether it is somebody else's. */
  petNegado(id: Id): Observable<boolean> {
    return this.pets.negado(id);
  }

  @Memoizar()
  obterOpcaoPet(id: Id): Observable<Opcao | null> {
    return this.obterPet(id).pipe(map((pet) => pet && opcaoPet(pet)));
  }

  opcaoPet(pet: Pet | null | undefined): Opcao | null {
    return pet ? opcaoPet(pet) : null;
  }

  /** A new pet without anybody to look after it is the signed-in person's own. Gives its id, or null when not saved. */
  async salvarPet(pet: Editado<Pet>): Promise<string | null> {
    const semResponsavel = pet.id ? pet.responsaveis?.length === 0 : !pet.responsaveis?.length;
    const usuario = semResponsavel && (await this.permissoes.obterIdUsuarioLogin());
    const salvo = await this.pets.salvar({ ...pet, ...(usuario && { responsaveis: [usuario] }) });
    return salvo?.id ?? null;
  }

  adicionarRemoverResponsavel(pet: string, cliente: string, adicionar = true) {
    const responsaveis = adicionar
      ? this.bancoDados.comItem(cliente)
      : this.bancoDados.semItem(cliente);
    return this.pets.atualizar(pet, { responsaveis });
  }

  /** The latest first; null without a pet. */
  @Memoizar()
  obterRegistrosControleAnimal(pet: Id): Observable<ControleAnimal[] | null> {
    return pet ? this.controles.de(pet).obterTodos(ordenar('data', 'desc')) : of(null);
  }

  obterControleAnimal(pet: Id, id: Id): Observable<ControleAnimal | null> {
    return this.controles.de(pet).obter(id);
  }

  async salvarControleAnimal(pet: string, controle: Editado<ControleAnimal>) {
    const autor = controle.id ? {} : { usuario: await this.permissoes.obterIdUsuarioLogin() };
    return this.controles.de(pet).salvar({ ...controle, ...autor });
  }

  excluirControleAnimal(pet: string, id: string) {
    return this.controles.de(pet).excluir(id);
  }
}

function opcaoPet({ id, nome, foto, nomeResponsaveis }: Pet): Opcao {
  return { valor: id, label: nome, avatar: foto ?? undefined, extras: { nomeResponsaveis } };
}

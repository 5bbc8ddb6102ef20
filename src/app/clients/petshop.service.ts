import { inject, Injectable } from '@angular/core';
import { of, switchMap, type Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compararPor } from '../core/utils/comparar';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { Pet } from './pet.model';

type Id = string | null | undefined;

/** The pets of the current establishment's clients. */
@Injectable({ providedIn: 'root' })
export class PetshopService {
  private readonly permissoes = inject(PermissoesService);

  private readonly pets = new RecordService<Pet>('pets', {
    ordem: compararPor('nome', 'raca'),
    opcao: opcaoPet,
    imagens: ['foto'],
    manter: 'tudo',
  });

  obterPet(id: Id): Observable<Pet | null> {
    return this.pets.obter(id);
  }

  @Memoizar()
  obterOpcoesPets(responsavel?: Id): Observable<Opcao[]> {
    return responsavel
      ? this.pets.obterOpcoes(onde('responsaveis', 'array-contains', responsavel))
      : this.pets.obterOpcoes();
  }

  /** Those of the signed-in person; null while nobody is signed in. */
  @Memoizar()
  obterOpcoesMeusPets(): Observable<Opcao[] | null> {
    return this.permissoes.idUsuario$.pipe(
      switchMap((usuario) => (usuario ? this.obterOpcoesPets(usuario) : of(null))),
    );
  }
}

function opcaoPet({ id, nome, foto, nomeResponsaveis }: Pet): Opcao {
  return { valor: id, label: nome, avatar: foto ?? undefined, extras: { nomeResponsaveis } };
}

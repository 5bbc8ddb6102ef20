/*
 * Tests `PetshopService` against a seeded backend: who is written down as looking after a pet or
 * as author of a care entry, and how the full list arrives in steps. The first test reads each
 * result back from the server, not from the device.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, map, takeWhile, toArray } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { PetshopService } from './petshop.service';

it('keeps who looks after a pet, and who wrote into its care record', async () => {
  const { banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  const diego = await entrar({ estabelecimentos: { e: { profissional: true } } });
  const petshop = TestBed.inject(PetshopService);
  const ler = (caminho: string) => banco.obterDocServer(`/estabelecimentos/e/pets/${caminho}`);

  // No `responsaveis` and no id: the pet becomes the signed-in person's own.
  const pet = (await petshop.salvarPet({ nome: 'Rex', foto: null }))!;
  expect(await ler(pet)).toMatchObject({ id: pet, responsaveis: [diego.id], foto: null });
  // Two people at the same moment.
  await Promise.all([
    petshop.adicionarRemoverResponsavel(pet, 'ana'),
    petshop.adicionarRemoverResponsavel(pet, 'bia'),
    petshop.adicionarRemoverResponsavel(pet, diego.id, false),
  ]);
  // With an id, a missing `responsaveis` means that it is unchanged; just an empty list would
  // bring the signed-in person back.
  await petshop.salvarPet({ id: pet, nome: 'Rex II' });
  expect(await ler(pet)).toMatchObject({ nome: 'Rex II', responsaveis: ['ana', 'bia'] });

  const vacina = await petshop.salvarControleAnimal(pet, { nome: 'V10', data: new Date() });
  // An edit carries no author, so `usuario` has to survive from the first save.
  await petshop.salvarControleAnimal(pet, { id: vacina!.id, nome: 'V8' });
  expect(await ler(`${pet}/controleAnimal/${vacina!.id}`)).toMatchObject({
    nome: 'V8',
    usuario: diego.id,
  });
});

it('lists the first pets before it has read all of them', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await entrar({ estabelecimentos: { e: { profissional: true } } });
  // Two digits make the order of the texts that of the numbers: 'Rex 09' comes before 'Rex 10', so
  // `nomes` is already sorted.
  const nomes = Array.from({ length: 60 }, (_, i) => `Rex ${String(i).padStart(2, '0')}`);
  await semear(
    ambiente,
    Object.fromEntries(
      nomes.map((nome) => [`/estabelecimentos/e/pets/${nome}`, { nome, responsaveis: [] }]),
    ),
  );
  const listagem$ = TestBed.inject(PetshopService).obterListagemPets();
  // Collects the names of each step, up to and including the first complete one.
  const ler = () =>
    firstValueFrom(
      listagem$.pipe(
        takeWhile(({ completa }) => !completa, true),
        map(({ pets }) => pets.map(({ nome }) => nome)),
        toArray(),
      ),
    );
  expect(await ler()).toEqual([nomes.slice(0, 50), nomes]);
  // By now the device has them all.
  expect(await ler()).toEqual([nomes]);
});

/*
 * Checks RecordService together with the database service beneath it, by writing through one and
 * reading the stored documents back. Each test builds its own setup with montar, signed in and
 * placed in the establishment "clinica", and seeds documents where it needs them. The cases cover
 * partial and whole writes, the establishment a path follows, ids that contain a slash, batches,
 * shared listeners and combined conditions.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { Imagem } from '../files/imagem.model';
import { compararPor } from '../utils/comparar';
import { FirestoreService } from './firestore.service';
import { onde } from './query';
import { RecordService, type RecordConfig } from './record-service';
import { comMudancas } from './writes';

interface Sala {
  id: string;
  nome: string;
  andar?: number | null;
  foto?: Imagem | null;
  ativa?: boolean;
}

/**
 * Sorts by andar first and by nome second; the label of a choice is the nome, which lets a test
 * read the order from the labels.
 */
const config: RecordConfig<Sala> = {
  ordem: compararPor('andar', 'nome'),
  opcao: ({ id, nome }) => ({ valor: id, label: nome }),
  imagens: ['foto'],
};

/**
 * The service is created inside an injection context because its constructor calls inject for its
 * default context. Entries in mudancas replace those of config whole, and lerDoc reads from the
 * server instead of a shared stream.
 */
async function montar(colecao = 'salas', mudancas: Partial<RecordConfig<Sala>> = {}) {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'clinica' } });
  await nucleo.entrar({ administradorGeral: true });
  const salas = TestBed.runInInjectionContext(
    () => new RecordService<Sala>(colecao, { ...config, ...mudancas }),
  );
  const lerDoc = (caminho: string) => nucleo.banco.obterDocServer<Sala>(caminho);
  return { ...nucleo, salas, lerDoc };
}

it('keeps what a save does not mention, pictures too', async () => {
  const { salas, lerDoc } = await montar();
  const nova = await salas.salvar({
    nome: 'Azul',
    ativa: true,
    foto: { mimeType: 'image/png', base64: 'data:image/png;base64,QUJD' },
  });
  // The record came without an id, so salvar generated one, and the picture's doc must be the path
  // of the record that owns it.
  const caminho = `/estabelecimentos/clinica/salas/${nova?.id}`;
  const gravada = await lerDoc(caminho);
  expect(gravada).toMatchObject({ id: nova?.id, nome: 'Azul', foto: { doc: caminho } });

  // The field foto is absent here, so guardarImagens skips it; passing null instead would hand
  // null to the image service.
  await salas.salvar({ id: nova?.id, nome: 'Verde' });
  expect(await lerDoc(caminho)).toMatchObject({ ...gravada, nome: 'Verde' });
  await salas.atualizar(nova!.id, { ativa: false });
  expect(await lerDoc(caminho)).toMatchObject({ nome: 'Verde', ativa: false });
  // Unlike the two writes before it, this one drops the fields it is not given, so ativa
  // disappears.
  await salas.substituir(nova!.id, { nome: 'Só isto' });
  expect(await lerDoc(caminho)).not.toHaveProperty('ativa');
  expect(await salas.excluir(nova!.id)).toBe(true);
  expect(await lerDoc(caminho)).toBeNull();
});

it('writes only what was changed in a map, and all of one that nobody says it of', async () => {
  const { banco, ambiente, lerDoc } = await montar();
  const caminho = '/estabelecimentos/clinica/salas/a';
  // The key "a.b" is one name with a dot in it, and must not be taken for a path from a to b.
  const cor = { clara: '#fff', escura: '#000', 'a.b': { c: 1, d: 1 }, velha: 1 };
  await semear(ambiente, { [caminho]: { cor, mapa: { latitude: 1, longitude: 1 } } });
  const leitura = banco.obterDoc(caminho).subscribe();
  await banco.obterDocPromise(caminho);

  // As a screen has them that does not know of the changes of somebody else.
  const dentro = comMudancas({ c: 2, d: 0 }, ['c']);
  // Only listed keys count: clara is written, but escura stays "#000" although the value says
  // "#111". Inside "a.b", c goes from 1 to 2 and d stays 1. The key velha is listed without a
  // value, so it is removed.
  const minha = comMudancas({ clara: '#eee', escura: '#111', 'a.b': dentro }, [
    'clara',
    'a.b',
    'velha',
  ]);
  // The plain map mapa carries no list of changes and is replaced whole, which is why longitude is
  // gone afterwards.
  await banco.setarAtualizarValor(caminho, { cor: minha, mapa: { latitude: 2 } });
  const esperada = { clara: '#eee', escura: '#000', 'a.b': { c: 2, d: 1 } };
  expect(await lerDoc(caminho)).toEqual({ id: 'a', cor: esperada, mapa: { latitude: 2 } });
  await banco.atualizarValor(caminho, { cor: comMudancas({ escura: '#222' }, ['escura']) });
  expect(await lerDoc(caminho)).toMatchObject({ cor: { ...esperada, escura: '#222' } });
  leitura.unsubscribe();
});

it('follows the current establishment, or stays with a given one', async () => {
  const { salas, ambiente, mudarCasca } = await montar();
  await semear(ambiente, {
    '/estabelecimentos/clinica/salas/a': { id: 'a', nome: 'A' },
    '/estabelecimentos/clinica/salas/b': { id: 'b', nome: 'B', andar: 10 },
    '/estabelecimentos/clinica/salas/c': { id: 'c', nome: 'C', andar: 9 },
    '/estabelecimentos/salao/salas/a': { id: 'a', nome: 'Salão' },
  });
  const nomes = async (registros: RecordService<Sala>) =>
    (await firstValueFrom(registros.obterOpcoes())).map(({ label }) => label).join(' ');

  // The floors are 9 for C and 10 for B, compared as numbers, and A, which has none, comes last.
  expect(await nomes(salas)).toBe('C B A');
  expect(await nomes(salas.em('salao'))).toBe('Salão');
  mudarCasca({ estabelecimento: 'salao' });
  expect(await nomes(salas)).toBe('Salão');
  // A service made by em has a fixed establishment, so the switch to "salao" moves salas but not
  // this one.
  expect(await nomes(salas.em('clinica'))).toBe('C B A');

  // Without an establishment the path is null: lists are empty, a single record is null and a save
  // resolves with null.
  mudarCasca({ estabelecimento: null });
  expect(await nomes(salas)).toBe('');
  expect(await firstValueFrom(salas.obter('a'))).toBeNull();
  expect(await salas.salvar({ nome: 'Sem lugar' })).toBeNull();
});

it('never leaves its collection, whatever an id says', async () => {
  const { salas, ambiente, banco } = await montar('predios/:predio/salas');
  await semear(ambiente, {
    '/estabelecimentos/clinica/predios/1/salas/a': { id: 'a', nome: 'A' },
    '/estabelecimentos/clinica/predios/1/salas/a/chaves/x': { id: 'x', nome: 'Chave' },
  });
  expect(await firstValueFrom(salas.de('1').obter('a'))).toMatchObject({ nome: 'A' });
  // Joined to the collection, this id would spell the path of the existing document x; ehId
  // refuses the slash, so the path becomes null.
  expect(await firstValueFrom(salas.de('1').obter('a/chaves/x'))).toBeNull();
  expect(await firstValueFrom(salas.de(null).obterTodos())).toEqual([]);
  expect(await salas.de('1').excluir('a/chaves/x')).toBeNull();
  // Read by its full path, the document proves that the refused deletion left it in place.
  expect(
    await banco.obterDocServer('/estabelecimentos/clinica/predios/1/salas/a/chaves/x'),
  ).not.toBeNull();
});

it('writes several records at once, in its own place', async () => {
  const { salas, banco, modais, mudarCasca, lerDoc } = await montar();
  // The writes are built anew on each call because their paths are fixed at that moment from the
  // current establishment.
  const gravar = () =>
    banco.gravarTudo([
      salas.paraSalvar('a', { nome: 'A', andar: 1 }),
      salas.em('salao').paraSubstituir('b', { id: 'b', nome: 'B' }),
    ]);
  expect(await gravar()).toBe(true);
  // Repeating the batch over documents that now exist succeeds too.
  expect(await gravar()).toBe(true);
  expect(await lerDoc('/estabelecimentos/salao/salas/b')).toEqual({ id: 'b', nome: 'B' });
  await banco.gravarTudo([
    salas.paraAtualizar('a', { andar: 2 }),
    salas.em('salao').paraExcluir('b'),
  ]);
  const a = { id: 'a', nome: 'A', andar: 2 };
  expect(await lerDoc('/estabelecimentos/clinica/salas/a')).toEqual(a);
  expect(await lerDoc('/estabelecimentos/salao/salas/b')).toBeNull();

  // The write for "a" now has a null path while the one for "salao" still has a valid one, and the
  // whole batch resolves with null.
  mudarCasca({ estabelecimento: null });
  expect(await gravar()).toBeNull();
  expect(modais.erros).toHaveLength(1);
});

it('opens one listener for equal reads, and closes it a minute after its last reader', async () => {
  const { salas, ambiente } = await montar();
  await semear(ambiente, { '/estabelecimentos/clinica/salas/a': { id: 'a', nome: 'A', andar: 1 } });
  // Listeners that the setup already opened are subtracted, so the counts cover only this test's
  // reads.
  const { size: antes } = TestBed.inject(FirestoreService)['abertas'];
  const abertos = () => TestBed.inject(FirestoreService)['abertas'].size - antes;
  // Three reads but two distinct ones: em('clinica') is another service instance, yet its path and
  // condition equal those of the list before it.
  const ler = () => [
    salas.obter('a').subscribe(),
    salas.obterTodos(onde('andar', '==', 1)).subscribe(),
    salas
      .em('clinica')
      .obterTodos(onde('andar', '==', 1))
      .subscribe(),
  ];

  const leituras = [...ler(), ...ler()];
  // Waits for real content, past any null or empty list that comes first, so that there is a value
  // to replay later.
  await firstValueFrom(salas.obter('a').pipe(filter(Boolean)));
  await firstValueFrom(
    salas.obterTodos(onde('andar', '==', 1)).pipe(filter(({ length }) => !!length)),
  );
  expect(abertos()).toBe(2);

  // The fake clock must be in place before the last reader leaves, or the closing delay would run
  // on real time and advancing would not reach it.
  vi.useFakeTimers();
  leituras.forEach((leitura) => leitura.unsubscribe());
  vi.advanceTimersByTime(59_000);
  expect(abertos()).toBe(2);
  // Who comes back has it at once.
  let lida: Sala | null = null;
  // Subscribing and leaving in the same step sets lida only if the value is replayed
  // synchronously. This visit also starts the minute again for that record, hence the 61 seconds
  // below.
  salas
    .obter('a')
    .subscribe((sala) => (lida = sala))
    .unsubscribe();
  expect(lida).toMatchObject({ nome: 'A' });
  vi.advanceTimersByTime(61_000);
  expect(abertos()).toBe(0);
  vi.useRealTimers();
});

it('adds the conditions of a call to its own', async () => {
  // Record a fails the condition of the call and c fails that of the configuration, so only b
  // meets both.
  const { salas, ambiente } = await montar('salas', { filtro: [onde('ativa', '==', true)] });
  await semear(ambiente, {
    '/estabelecimentos/clinica/salas/a': { id: 'a', nome: 'A', andar: 1, ativa: true },
    '/estabelecimentos/clinica/salas/b': { id: 'b', nome: 'B', andar: 2, ativa: true },
    '/estabelecimentos/clinica/salas/c': { id: 'c', nome: 'C', andar: 2, ativa: false },
  });
  const segundoAndar = await firstValueFrom(salas.obterTodos(onde('andar', '==', 2)));
  expect(segundoAndar.map(({ id }) => id)).toEqual(['b']);
});

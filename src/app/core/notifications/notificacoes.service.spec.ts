/*
 * Checks the notification service against a test backend: records are seeded or saved through the
 * service, then read back and compared. The tests cover which entries of the inbox a person gets,
 * how device registrations are merged, and how credits and rules are tied to the current
 * establishment, which is E throughout.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { ConfigNotificacao, CreditoNotificacao, TokenNotificacao } from './notificacao.model';
import { NotificacoesService } from './notificacoes.service';

/**
 * An empty object still signs a person in, only without roles; with no argument nobody is signed
 * in and `usuario` is undefined despite its type.
 */
const montar = async (papeis?: Parameters<ReturnType<typeof montarNucleo>['entrar']>[0]) => {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'E' } });
  const usuario = papeis && (await nucleo.entrar(papeis)).id;
  return { ...nucleo, usuario: usuario!, servico: TestBed.inject(NotificacoesService) };
};

it("reads the person's latest notifications, of all establishments or of some", async () => {
  const { ambiente, servico, usuario } = await montar({});
  // Months count from zero, so 4 is May and `dia(1)` is the first of May.
  const dia = (n: number) => new Date(Date.UTC(2026, 4, n));
  // Odd numbers belong to E and even ones to F; n24 is the newest but another person's, so it must
  // not appear.
  const inbox = Array.from({ length: 25 }, (_, i) => ({
    id: `n${i}`,
    usuario: i === 24 ? 'outro' : usuario,
    estabelecimento: i % 2 ? 'E' : 'F',
    data: dia(i + 1),
  }));
  await semear(
    ambiente,
    Object.fromEntries(inbox.map((uma) => [`/notificacoes/metodos/aplicativo/${uma.id}`, uma])),
  );
  // More than the store takes in one question.
  const filiais = [...Array.from({ length: 40 }, (_, i) => `filial${i}`), 'E'];
  // Null asks for all establishments, while an empty list asks for none and gives an empty result.
  const [todas, algumas, nenhuma] = await Promise.all(
    [null, filiais, []].map((ids) => firstValueFrom(servico.obterNotificacoes(ids))),
  );
  // Newest first and at most 20: n23 down to n4. Of E alone there are 12, n23 down to n1 in steps
  // of two.
  expect(todas.map(({ id }) => id)).toEqual(Array.from({ length: 20 }, (_, i) => `n${23 - i}`));
  expect(algumas.map(({ id }) => id)).toEqual(
    Array.from({ length: 12 }, (_, i) => `n${23 - 2 * i}`),
  );
  expect(nenhuma).toEqual([]);
});

it('keeps one device a person and app', async () => {
  const { ambiente, banco, servico, usuario } = await montar({});
  const guardado = { usuario, estabelecimento: null, token: 'velho', deviceId: 'd' };
  await semear(ambiente, {
    '/notificacoes/info/tokens/1': { id: '1', ...guardado },
    '/notificacoes/info/tokens/2': { id: '2', ...guardado },
    '/notificacoes/info/tokens/3': { id: '3', ...guardado, estabelecimento: 'E' },
  });
  // Carries no id, so the service must find the record by person and establishment. Of the two
  // that fit, the first takes the new token and the second goes; the null `deviceId` does not
  // erase the known one.
  const registro = { usuario, estabelecimento: null, token: 'novo', projeto: null };
  await servico.salvarTokenNotificacoes({ ...registro, plataforma: 'web', deviceId: null });
  const ler = (id: string) =>
    banco.obterDocServer<TokenNotificacao>(`/notificacoes/info/tokens/${id}`);
  expect(await ler('1')).toMatchObject({ token: 'novo', deviceId: 'd', plataforma: 'web' });
  expect(await ler('2')).toBeNull();
  expect(await ler('3')).toMatchObject({ token: 'velho' });
});

it("shows and saves the current establishment's credits and rules only", async () => {
  const { ambiente, servico } = await montar({ administradorGeral: true });
  const credito = { estabelecimento: 'F', quantidade: 5, saldo: 5, ativo: true };
  await semear(ambiente, { '/notificacoes/info/creditos/alheio': { id: 'alheio', ...credito } });
  // Another establishment's credit gives the same false as one that does not exist.
  expect(await firstValueFrom(servico.obterCreditoNotificacoes('alheio'))).toBe(false);
  expect(await firstValueFrom(servico.obterCreditoNotificacoes('nenhum'))).toBe(false);

  const novo = { quantidade: 100, ativo: false } as CreditoNotificacao;
  const { id } = (await servico.salvarCreditoNotificacoes(novo))!;
  // The balance started at the quantity of 100 and stays there when the quantity is lowered to 80.
  await servico.salvarCreditoNotificacoes({ id, quantidade: 80 });
  expect(await firstValueFrom(servico.obterCreditosNotificacoes())).toMatchObject([
    { id, estabelecimento: 'E', quantidade: 80, saldo: 100 },
  ]);

  const anexo = { mimeType: 'application/pdf', base64: 'data:application/pdf;base64,AA==' };
  const regra = (await servico.salvarConfiguracaoNotificacoes({ nome: 'Lembretes', anexo }))!;
  const lida = await firstValueFrom(servico.obterConfiguracaoNotificacoes(regra.id!));
  // The attachment went in as base64 and comes back with a reference to the path of its rule.
  expect(lida as ConfigNotificacao).toMatchObject({
    nome: 'Lembretes',
    estabelecimento: 'E',
    anexo: { doc: `/notificacoes/info/configuracoes/${regra.id}` },
  });
});

/*
 * Walks through the app's main roads in Firefox or WebKit, driven by Navegador instead of
 * Playwright's own page. The fixture opens a browser for each test, passes the first screen and
 * closes the browser afterwards. The steps need no waits of their own, since tocar, digitar and
 * ver wait for what they name.
 */
import { test as base, expect } from '@playwright/test';
import { CODIGO } from '../entrar-com-telefone';
import { Navegador, type NomeNavegador } from './navegador';

const test = base.extend<{ navegador: Navegador }>({
  // The project's name picks the browser, so it has to be firefox or webkit. What follows use also
  // runs after a failed test, which leaves a picture of the last screen.
  navegador: async ({ baseURL }, use, info) => {
    const navegador = await Navegador.abrir(info.project.name as NomeNavegador);
    await navegador.ir(baseURL!);
    await navegador.tocar('Pular');
    await use(navegador);
    await navegador.foto(info.outputPath('last.png'));
    navegador.fechar();
  },
});

/**
 * Expects the sign-in screen to be open. The name 000000 finds the field for the code; what is
 * typed there is CODIGO.
 */
const entrar = async (navegador: Navegador, celular: string) => {
  await navegador.tocar('Entrar c/ Telefone');
  await navegador.digitar('Celular', celular);
  await navegador.tocar('Autenticar');
  await navegador.digitar('000000', CODIGO);
  await navegador.tocar('Confirmar');
};

/** A weekday two weeks ahead, where the demo has no bookings; each browser has its own. */
const diaLivre = (navegador: Navegador) => {
  // Four days in a row hold at most two of a weekend, so at least two weekdays remain, one for
  // each browser. From Friday to Monday, Firefox gets the Friday and WebKit the Monday.
  const dias = [13, 14, 15, 16].map((distancia) => new Date(Date.now() + distancia * 86_400_000));
  // Sunday is 0 and Saturday 6, so both leave no remainder and drop out.
  const uteis = dias.filter((dia) => dia.getDay() % 6);
  const dia = uteis[navegador.nome === 'firefox' ? 0 : 1];
  // Swedish dates read like 2031-03-07, so the slice from 8 gives the day, 07, with its zero.
  const iso = dia.toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' });
  return new RegExp(`, ${iso.slice(8)} de `, 'i');
};

test('staff open their establishment, book and take money', async ({ navegador }) => {
  await navegador.tocar('Faça login');
  await entrar(navegador, '51999000010');
  await navegador.tocar('Barbearia Navalha');
  // Opened for the first time, it starts the app anew.
  await navegador.ver('Agenda');
  await navegador.recarregar();
  await navegador.tocar('Agenda');
  await navegador.tocar(/^Diego/);
  await navegador.tocar(diaLivre(navegador));
  // Position 0 takes the first match; without it the last one would be tapped.
  await navegador.tocar('Agendar', 0);
  await navegador.tocar('Não Cadastrado');
  await navegador.digitar('Nome Completo', 'Marlene Estrada');
  await navegador.digitar('(00) 00000-0000', '51977774321');
  await navegador.tocar('Barba');
  await navegador.ver('Valores (Total R$ 40,00)');
  await navegador.tocar('Salvar');

  await navegador.ver('Marlene Estrada');
  await navegador.tocar(/^Pagamento/);
  await navegador.tocar('Dinheiro');
  await navegador.tocar('Confirmar');
  await navegador.ver('Pagamento: Dinheiro');
});

test('a customer finds a clinic, signs in, books, and orders dinner', async ({
  navegador,
  baseURL,
}) => {
  await navegador.tocar('Clínica Bem Viver');
  await navegador.tocar('Agende Agora');
  await navegador.tocar('Avaliação postural');
  await navegador.tocar('Dra. Marina');
  await navegador.tocar('Login / Cadastro');
  await entrar(navegador, '51999000100');
  await navegador.tocar(diaLivre(navegador));
  await navegador.tocar(/^\d\d:\d\d$/);
  await navegador.tocar('Marcar Horário!');
  await navegador.tocar('Confirmar');
  // caminho answers at once, so it is asked again until the booking has led on.
  await expect.poll(() => navegador.caminho()).toMatch(/meus-horarios$/);

  // The same browser goes on, and the order is placed without a second sign-in.
  await navegador.ir(baseURL!);
  await navegador.tocar('Cantina da Serra');
  await navegador.tocar('Cardápio');
  await navegador.tocar(/^Pizza de um sabor/);
  await navegador.tocar(/^Calabresa/);
  await navegador.tocar('Adicionar');
  await navegador.tocar('Entregue na Mesa');
  await navegador.tocar('Mesa 1');
  await navegador.tocar('Concluir Pedido');
  await navegador.tocar('Sim');
  await navegador.ver(/Aguardando Confirmação/);
});

test('a screen that missed the network opens once it is back', async ({ navegador }) => {
  test.skip(navegador.nome === 'webkit', 'Nothing can cut it off.');
  await navegador.semRede();
  await navegador.tocar('Faça login');
  await navegador.ver(/^Não foi possível abrir a tela/);
  // The same tap must work now, without the page being loaded anew.
  await navegador.semRede(false);
  await navegador.tocar('Faça login');
  await navegador.ver('Entrar c/ Telefone');
});

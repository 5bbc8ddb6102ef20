/*
 * Checks the rules of a conversation: whose messages count as unread, which status a message
 * shows, how messages are ordered and what is sent.
 */
import { Timestamp } from 'firebase/firestore';
import { StatusMensagem } from '../core/enums/cliente';
import {
  compararMensagens,
  naoLidas,
  novaMensagem,
  referenciaDaRota,
  statusMensagem,
} from './conversa.rules';

/**
 * Even at zero milliseconds a `Timestamp` is an object and so truthy, which is all that the status
 * and unread rules look at.
 */
const hora = Timestamp.fromMillis(0);

it('leaves to each side the unread messages of the other, whatever the message claims', () => {
  // The first two `estabelecimento` flags contradict the author on purpose: Ana is the client, so
  // her message is unread for the staff whatever its flag says. The third has been read and counts
  // for neither side.
  const mensagens = [
    { id: 'cliente', usuario: 'ana', estabelecimento: true },
    { id: 'equipe', usuario: 'diego', estabelecimento: false },
    { id: 'lida', usuario: 'ana', dataVisualizacao: hora },
  ];
  const ids = (estabelecimento: boolean) =>
    naoLidas(mensagens, 'ana', estabelecimento).map(({ id }) => id);
  expect(ids(true)).toEqual(['cliente']);
  expect(ids(false)).toEqual(['equipe']);
});

it.each([
  ['Enviando', { dataCadastro: hora }, true],
  ['Enviando', {}, false],
  ['Enviada', { dataCadastro: hora, dataVisualizacao: null }, false],
  ['Lida', { dataCadastro: hora, dataVisualizacao: hora }, false],
])('%s: %j, waiting for the server: %s', (status, mensagem, pendente) => {
  expect(statusMensagem(mensagem, pendente)).toBe(status);
});

it('puts what waits for the server last, in the order in which it was written', () => {
  const mensagem = (status: StatusMensagem, milissegundos: number) => ({
    status,
    dataCadastro: Timestamp.fromMillis(milissegundos),
  });
  const { Enviando, Enviada, Lida } = StatusMensagem;
  // By time alone, 5,000 would come after 1,200 and 1,700; the waiting status outweighs the clock.
  const conversa = [
    mensagem(Lida, 900),
    // Sent by a device whose clock goes ahead.
    mensagem(Enviada, 5_000),
    mensagem(Enviando, 1_200),
    mensagem(Enviando, 1_700),
  ];
  // Reversed first, so that the sort has work to do, and on a copy, because `reverse` changes the
  // array in place.
  expect([...conversa].reverse().sort(compararMensagens)).toEqual(conversa);
});

it('sends with the side of the sender and what the chat was opened from', () => {
  const ref = referenciaDaRota('agendamento', 'a');
  expect(novaMensagem('Oi', 'diego', 'ana', ref)).toEqual({
    usuario: 'diego',
    estabelecimento: true,
    mensagem: 'Oi',
    ref: { tipo: 'agendamento', id: 'a' },
  });
  // Ana writes in her own conversation, hence the client's side, and "outro" is not a known kind,
  // so the reference is null despite the id.
  expect(novaMensagem('Oi', 'ana', 'ana', referenciaDaRota('outro', 'a'))).toMatchObject({
    estabelecimento: false,
    ref: null,
  });
});

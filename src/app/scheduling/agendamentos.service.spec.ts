/*
 * Runs the booking service against a backend that the specs seed and read back, to pin down what
 * is stored when people, lost answers and missing connections get in each other's way. A spec
 * first awaits montar, which prepares the salon and then hands out the service with the helpers
 * around it. It saves through the service, plays the other person by seeding documents directly,
 * and compares what ler finds with what the call returned. Refusals mostly show as null plus a
 * message in modais.erros, while a taken time and a proof that cannot be kept reject. Steps within
 * a spec build on the records left by earlier ones, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { cortarLinha } from '../../testing/linha';
import { dia, montarSalao, SALAO, VISITA } from '../../testing/salao';
import type { Agendamento } from './agendamento.model';
import { AgendamentosService } from './agendamentos.service';
import { HorarioOcupado, type OfertaHorario } from './visita.rules';

/**
 * The given fields go to montarSalao to vary the establishment. The service is injected after that
 * has resolved, so it finds the prepared surroundings when it is created.
 */
async function montar(estabelecimento: object = {}) {
  const nucleo = await montarSalao(estabelecimento);
  return { ...nucleo, agendamentos: TestBed.inject(AgendamentosService) };
}

it('saves a new booking by its time, and later only what is given', async () => {
  const { agendamentos, usuario, ler } = await montar();
  const passado = await agendamentos.salvarAgendamento({ ...VISITA, data: dia(-1) });
  expect(await ler(passado!.id)).toMatchObject({
    situacao: 'Realizado',
    situacaoPagamento: 'Pendente',
    usuarioCadastro: usuario.id,
  });
  const futuro = { ...VISITA, data: dia(1), situacao: 'Aguardando Confirmação' as const };
  // Without the second argument the given situation is ignored: completarNovo works it out from
  // the start time, so 'Aguardando Confirmação' comes out as 'Confirmado'.
  const livre = await agendamentos.salvarAgendamento(futuro);
  expect((await ler(livre!.id)).situacao).toBe('Confirmado');
  const mantido = await agendamentos.salvarAgendamento(futuro, true);
  const { id } = mantido!;
  const antes = await ler(id);
  expect(antes.situacao).toBe('Aguardando Confirmação');

  // An id makes this a change of the given fields. The payment situation comes without a date, so
  // datarMudancas adds one; no situation is given, so its date has to stay as it was.
  await agendamentos.salvarAgendamento({ id, estabelecimento: 'salao', situacaoPagamento: 'Pix' });
  const depois = await ler(id);
  expect(depois).toMatchObject({ ...VISITA, situacaoPagamento: 'Pix' });
  expect(depois.dataSituacaoPagamento!.toMillis()).toBeGreaterThan(
    antes.dataSituacaoPagamento!.toMillis(),
  );
  expect(depois.dataSituacao).toEqual(antes.dataSituacao);
});

it('books an offered time for the staff only while it is free, unless they want it all the same', async () => {
  const { agendamentos, ambiente, ler, modais } = await montar();
  // Agenda 'a' is open from 09:00 to 10:00 every day, which leaves room for two visits of 00:30:
  // one at 09:00 and one at 09:30.
  await semear(ambiente, {
    [`${SALAO}/horariosAtendimento/h`]: {
      id: 'h',
      agendas: ['a'],
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '09:00',
      termino: '10:00',
    },
  });
  const data = dia(2);
  const servicos = [
    { valor: 'corte', label: 'Corte', extras: { duracao: '00:30', agendas: ['a'] } },
  ];
  const oferta = { data, visita: { inicio: '09:00', agendas: ['a'] }, servicos };
  // Without comOferta the list of offers is undefined, the service takes it as empty, and no free
  // time is checked. With novoId but no id in mais, the call counts as a new booking under a known
  // id.
  const salvar = (mais: object = {}, comOferta?: OfertaHorario, novoId?: string) =>
    agendamentos.salvarAgendamento({ ...VISITA, data, ...mais }, false, {
      ofertas: comOferta && [comOferta],
      novoId,
    });

  // Both calls get an id of their own and compete for 09:00. Either may win, so allSettled gathers
  // both outcomes and the lines below sort them by status, not by position.
  const [um, outro] = await Promise.allSettled([salvar({}, oferta), salvar({}, oferta)]);
  const feitos = [um, outro].flatMap((fim) => (fim.status === 'fulfilled' ? fim.value! : []));
  const recusas = [um, outro].flatMap((fim) => (fim.status === 'rejected' ? fim.reason : []));
  expect(recusas).toEqual([expect.any(HorarioOcupado)]);
  expect(await ler(feitos[0].id)).toMatchObject({ ...VISITA, situacao: 'Confirmado' });

  // The id is stored already, at the same time, so the press counts as a repetition: the offer is
  // not checked again and the booking does not stand in its own way.
  expect(await salvar({}, oferta, feitos[0].id), 'after a lost answer').toMatchObject({
    id: feitos[0].id,
  });

  // Its own time is no obstacle.
  const guardada = await ler(feitos[0].id);
  const mudanca = { id: feitos[0].id, valor: 30, duracao: '00:25' };
  // The new duration makes it another time, so the offer is checked. Without guardada the
  // booking's own entry still occupies 09:00.
  await expect(salvar(mudanca, oferta)).rejects.toThrow(HorarioOcupado);
  await salvar(mudanca, { ...oferta, guardada });
  // The stored booking already has 00:25, so the time is the same and the offer is not looked at,
  // although guardada is missing here.
  expect(await salvar(mudanca, oferta), 'after a lost answer').toMatchObject({ valor: 30 });
  expect(await ler(feitos[0].id)).toMatchObject({ valor: 30, situacaoPagamento: 'Pendente' });

  // Who pays for it meanwhile has paid, and another time is looked at.
  await salvar({ id: feitos[0].id, situacaoPagamento: 'Pix' });
  // For a new booking that turns out to be stored, the given fields are written, not the completed
  // record. The completed one carries 'Pendente' and would wipe out the 'Pix'.
  await salvar({ valor: 40 }, oferta, feitos[0].id);
  expect(await ler(feitos[0].id)).toMatchObject({ valor: 40, situacaoPagamento: 'Pix' });

  // No offer, no check: the staff can squeeze a visit in at 09:00 although it is taken.
  const encaixe = await salvar();
  expect((await ler(encaixe!.id)).inicio).toBe('09:00');

  // The last visit of a package is given once.
  const pacote = { tipo: 'Pacote', valor: 0, pacote: { sessoes: 1 } };
  await semear(ambiente, { [`${SALAO}/lancamentos/p`]: pacote });
  const comPacote = (inicio: string) =>
    salvar({ inicio, pacote: 'p' }, { ...oferta, visita: { inicio, agendas: ['a'] } });
  expect(await comPacote('09:30')).toMatchObject({ pacote: 'p' });
  await agendamentos.excluirAgendamento(await ler(encaixe!.id));
  // Dropping the payment situation imitates somebody who opened the booking before it was paid.
  // The stored one is paid and the seen one is not, so the deletion is refused.
  const { situacaoPagamento: _pago, ...aberto } = await ler(feitos[0].id);
  expect(await agendamentos.excluirAgendamento(aberto)).toBeNull();
  // Taking each expected message off with pop leaves the list empty, which the count of two
  // further down relies on.
  expect(modais.erros.pop()).toContain('acabou de ser pago');
  await agendamentos.excluirAgendamento(await ler(feitos[0].id));
  // The balance is checked before the offered time, so a used-up package gives null and a message,
  // not HorarioOcupado. The visit at 09:30 took the single session.
  expect(await comPacote('09:00')).toBeNull();
  expect(modais.erros.pop()).toContain('saldo');
  // A package alone is enough to send a booking through the check on the server, even without an
  // offer.
  expect(await salvar({ pacote: 'p' }), 'at a time that nobody offered').toBeNull();
  expect(modais.erros.pop()).toContain('saldo');

  // What somebody else deleted meanwhile stays deleted.
  expect(await salvar(mudanca, { ...oferta, guardada })).toBeNull();
  // Without an offer the change must not bring the booking back as a few loose fields either.
  expect(await salvar(mudanca)).toBeNull();
  expect(modais.erros).toHaveLength(2);
  expect(await ler(feitos[0].id)).toBeNull();
});

it('keeps no second copy offline of a new booking that may be stored, and be paid by now', async () => {
  const { agendamentos, ambiente, banco, ler, modais } = await montar();
  const salvar = (novoId: string, valor: number) =>
    agendamentos.salvarAgendamento({ ...VISITA, data: dia(2), valor }, false, {
      novoId,
      repetido: true,
    });
  // Bound before the spy replaces the method; otherwise the mock would end up calling itself.
  const gravar = banco.conferirEGravar.bind(banco);
  // The write goes through but its result is turned into null, once. The service therefore keeps
  // the path in incertos, as it does when an answer never arrives.
  vi.spyOn(banco, 'conferirEGravar').mockImplementationOnce((...escritas) =>
    gravar(...escritas).then(() => null),
  );
  expect(await salvar('1', 50), 'the answer is lost').toBeNull();
  await semear(ambiente, {
    [`${SALAO}/agendamentos/1`]: { ...(await ler('1')), situacaoPagamento: 'Pix' },
  });

  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // Changing what navigator.onLine returns notifies nobody, so the event is sent by hand, and
  // again when the connection is back.
  window.dispatchEvent(new Event('offline'));
  // The path is still in incertos, so the service insists on asking the server and does not fall
  // back to writing on the device. A whole record written there would later replace the 'Pix' with
  // 'Pendente'.
  expect(await salvar('1', 40)).toBeNull();
  expect(modais.erros).toEqual([expect.stringContaining('Sem conexão')]);
  // Nothing is noted under this id, so there is no earlier copy to damage and the booking may be
  // kept on the device.
  expect(await salvar('2', 40), 'never sent before').toMatchObject({ id: '2' });

  rede.mockRestore();
  window.dispatchEvent(new Event('online'));
  // Back online, the stored booking is found and gets the given fields, so the price goes from 50
  // to 40 and the payment stays.
  expect(await salvar('1', 40)).toMatchObject({ valor: 40 });
  expect(await ler('1')).toMatchObject({ valor: 40, situacaoPagamento: 'Pix' });
});

it('keeps a booking at an offered time on the device when nobody answers, and sends it once', async () => {
  const { agendamentos, ler, modais } = await montar();
  const data = dia(2);
  const servicos = [{ valor: 'corte', label: 'Corte', extras: { agendas: ['a'] } }];
  const oferta = { data, visita: { inicio: '09:00', agendas: ['a'] }, servicos };
  const reparar = cortarLinha();
  // With no server to ask, nobody can tell whether 09:00 is still free. The service then writes
  // the record without the check, under the id it had already chosen.
  const salvo = await agendamentos.salvarAgendamento({ ...VISITA, data }, false, {
    ofertas: [oferta],
  });
  expect(salvo).toMatchObject(VISITA);
  expect([modais.erros, modais.toasts]).toEqual([[], ['Salvo neste aparelho, será enviado!']]);
  reparar();
  // The kept write is sent in the background at some point after the repair, so the server is
  // polled until the booking shows up.
  await vi.waitFor(async () => expect(await ler(salvo!.id)).toMatchObject(VISITA), {
    timeout: 20_000,
  });
});

it('completes many new bookings whose answer was lost, and keeps what was paid meanwhile', async () => {
  const { agendamentos, ambiente, banco, ler } = await montar();
  const lancamento = (id: string) => `${SALAO}/lancamentos/${id}`;
  const lerPacote = (id: string) => banco.obterDocServer<object>(lancamento(id));
  const pendente = { situacaoPagamento: 'Pendente' };
  const pago = { situacaoPagamento: 'Pix' };
  // The bookings and the write for their package travel in one group, so they are stored together
  // or not at all.
  const grupo = (pacote: string, valor: number, ids: string[], campos: object) => ({
    agendamentos: ids.map((id) => ({ ...VISITA, ...campos, id, pacote, data: dia(2) })),
    junto: [
      {
        operacao: 'setarAtualizar' as const,
        caminho: lancamento(pacote),
        valor: { tipo: 'Pacote', valor, ...pendente },
      },
    ],
  });
  const gravar = banco.gravarTudo.bind(banco);
  vi.spyOn(banco, 'gravarTudo').mockImplementationOnce((...escritas) =>
    gravar(...escritas).then(() => null),
  );
  const replica = { original: '1', frequencia: 'Semanal', automatico: true };
  const primeiros = [grupo('p', 80, ['1', '2', '3'], { replica })];
  // The null leaves the package and the three bookings in incertos, with the values sent. The next
  // press is compared with these.
  expect(await agendamentos.criarAgendamentos(primeiros)).toBeNull();
  await semear(ambiente, {
    [`${SALAO}/agendamentos/1`]: { ...(await ler('1')), ...pago },
    [`${SALAO}/agendamentos/3`]: null,
    [lancamento('p')]: { ...(await lerPacote('p')), ...pago },
  });

  // By now they are to be two packages, at another price and time, and no series that goes on.
  const tarde = { inicio: '10:00' };
  // Of the paths sent before, 'p', '1' and '2' are found on the server and get only the
  // differences between the two presses. Booking '3' was deleted and 'q' is new, so both are
  // written whole.
  const outros = [grupo('p', 50, ['1'], tarde), grupo('q', 90, ['2', '3'], tarde)];
  expect(await agendamentos.criarAgendamentos(outros)).toBe(true);
  const [um, dois, tres] = await Promise.all(['1', '2', '3'].map(ler));
  expect(um).toMatchObject({ ...tarde, pacote: 'p', ...pago });
  // The first press sent replica and the second does not, so the difference has to remove the
  // field, not just leave it out.
  expect(um.replica).toBeUndefined();
  for (const outro of [dois, tres]) expect(outro).toMatchObject({ ...tarde, pacote: 'q' });
  // Only the price differs between the presses, 80 against 50. Both sent 'Pendente', so the
  // payment is not among the changes and 'Pix' survives.
  expect(await lerPacote('p')).toMatchObject({ valor: 50, ...pago });
  expect(await lerPacote('q')).toMatchObject({ valor: 90, ...pendente });
});

it('leaves new visits paid by their package when an answer gets lost on the way', async () => {
  const { agendamentos, ambiente, ler, modais } = await montar();
  await semear(ambiente, {
    [`${SALAO}/lancamentos/p`]: { id: 'p', tipo: 'Pacote', valor: 80, situacaoPagamento: 'Pix' },
  });
  const enviar = XMLHttpRequest.prototype.send;
  let enviadas = 0;
  const rede = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (
    this: XMLHttpRequest,
    corpo,
  ) {
    // The counter rises only for requests that mention the booking. The first finds 0 and gets
    // status 0, which looks like a network failure; later ones find 1 or more and keep their real
    // status. The request itself is still sent below, so the server may have stored what the
    // client believes lost.
    if (String(corpo).includes('visita-do-pacote') && !enviadas++) {
      Object.defineProperty(this, 'status', { value: 0 });
    }
    enviar.call(this, corpo);
  });
  const nova = { ...VISITA, id: 'visita-do-pacote', pacote: 'p', data: dia(2) };
  // The repetition happens within this single call. Writing the whole record once more would set
  // 'Pendente' again over the 'Pago' that comes from the package.
  expect(await agendamentos.criarAgendamentos([{ agendamentos: [nova] }])).toBe(true);
  rede.mockRestore();
  // Proves that the interception took place; without it the spec could pass with no answer ever
  // lost.
  expect(enviadas).toBeGreaterThan(0);
  expect(modais.erros).toEqual([]);
  expect(await ler(nova.id)).toMatchObject({ pacote: 'p', situacaoPagamento: 'Pago' });
});

it('stores no mixture of what two people made of one booking', async () => {
  const { agendamentos, ler, modais } = await montar();
  const { id } = (await agendamentos.salvarAgendamento({ ...VISITA, data: dia(1), valor: 50 }))!;
  const visto = await ler(id);
  // Every change carries the same early snapshot, like a form left open while the booking moves
  // on.
  const mudar = (mudancas: Partial<Agendamento>) =>
    agendamentos.salvarAgendamento({ id, estabelecimento: 'salao', ...mudancas }, true, { visto });

  const maior = { servicos: ['corte', 'barba'], duracao: '01:15', termino: '10:15', valor: 90 };
  expect(await mudar(maior)).toMatchObject(maior);
  // The stored values differ from the snapshot but equal what is sent, so this is a repetition and
  // no conflict.
  expect(await mudar(maior), 'after a lost answer').toMatchObject(maior);
  // The stored visit now lasts 01:15, from 09:00 to 10:15. Ending it at 11:30 after a start at
  // 11:00 would join an old length to the new services.
  expect(await mudar({ inicio: '11:00', termino: '11:30' })).toBeNull();
  expect(await mudar({ valor: 45 })).toBeNull();
  expect(modais.erros).toHaveLength(2);
  // The order number does not depend on what changed meanwhile, so the old snapshot is no
  // obstacle.
  expect(await mudar({ comanda: 'c' })).toMatchObject({ comanda: 'c' });
  expect(await ler(id)).toMatchObject({ ...maior, inicio: '09:00', comanda: 'c' });
});

it('takes no corrected price for paid when somebody has taken the old one meanwhile', async () => {
  const { agendamentos, ler, modais } = await montar();
  const { id } = (await agendamentos.salvarAgendamento({ ...VISITA, data: dia(1), valor: 40 }))!;
  const visto = await ler(id);
  const mudar = (mudancas: Partial<Agendamento>, aberto = visto) =>
    agendamentos.salvarAgendamento({ id, estabelecimento: 'salao', ...mudancas }, true, {
      visto: aberto,
    });
  const preco = (valor: number) => ({ valor, valores: { corte: valor } });
  await mudar({ situacaoPagamento: 'Dinheiro' });

  // The 'Dinheiro' was taken for 40. Storing 90 from a form that still shows the booking unpaid
  // would make the higher price look paid.
  expect(await mudar(preco(90))).toBeNull();
  expect(modais.erros).toEqual([expect.stringContaining('alterado por outra pessoa')]);
  expect(await mudar(preco(40)), 'the same price').toMatchObject(preco(40));
  // A fresh snapshot shows the payment, so this person corrects the price knowingly.
  expect(await mudar(preco(90), await ler(id)), 'who has seen it paid').toMatchObject(preco(90));
  expect(await mudar(preco(90)), 'after a lost answer').toMatchObject(preco(90));
  expect(await ler(id)).toMatchObject({ valor: 90, situacaoPagamento: 'Dinheiro' });
});

it('keeps the proof of a payment in the bucket of the establishment, or refuses it', async () => {
  const comprovante = { arquivo: { mimeType: 'image/png', base64: 'data:image/png;base64,AA==' } };
  const pagar = (id: string) => ({ id, estabelecimento: 'salao', pgto: { comprovante }, valor: 9 });
  const { agendamentos, ambiente, ler, usuario } = await montar();
  const { id } = (await agendamentos.salvarAgendamento({ ...VISITA, data: dia(1) }))!;

  // The proof is put away before anything is written, so a failure there leaves the other fields,
  // such as valor, unsaved too.
  await expect(agendamentos.salvarAgendamento(pagar(id))).rejects.toThrow('comprovante');
  expect((await ler(id)).valor).toBeUndefined();

  await semear(ambiente, { [SALAO]: { id: 'salao', bucketAmazonS3: 'balde' } });
  // The service may not know the bucket yet right after seeding, and rejects until it does, so the
  // call is repeated.
  await vi.waitFor(() => agendamentos.salvarAgendamento(pagar(id)));
  const { pgto } = await ler(id);
  expect(pgto?.comprovante).toMatchObject({
    arquivo: { doc: `${SALAO}/agendamentos/${id}` },
    validacao: { usuario: usuario.id },
  });
});

it('keeps the history of situations where it is switched on', async () => {
  const historico = 'Agendamentos - Histórico de Situações Agendamento';
  const { agendamentos, ler } = await montar({ funcionalidades: [historico] });
  const { id } = (await agendamentos.salvarAgendamento({ ...VISITA, data: dia(1) }))!;
  await agendamentos.atualizarSituacaoAgendamento('salao', id, 'Não Compareceu');
  await agendamentos.atualizarSituacaoAgendamento('salao', id, 'Cancelado');
  const { situacao, historicoSituacoes } = await ler(id);
  expect(situacao).toBe('Cancelado');
  // The situation being replaced goes to the front: first 'Confirmado' alone, then 'Não
  // Compareceu' before it. The current 'Cancelado' is not in the list.
  expect(historicoSituacoes?.map((antiga) => antiga.situacao)).toEqual([
    'Não Compareceu',
    'Confirmado',
  ]);
});

/*
 * Exercises FormularioTipos on its own, without a component: which entries survive a change of
 * kinds, which values make the form valid, and which controls are locked.
 */
import { expect, test } from 'vitest';
import { TipoNotificacaoCliente as Tipo } from '../../../core/enums/notificacao';
import { valoresGravados } from '../../../forms/escolha';
import { montarTipos } from '../tipos-notificacao.rules';
import { FormularioTipos } from './formulario-tipos';

test('an entry keeps what was typed while its kind stays chosen, and begins anew with its template', () => {
  const tipos = new FormularioTipos();
  const titulos = () => tipos.getRawValue().map(({ notificacao }) => notificacao.titulo);
  tipos.escolher([Tipo.LembreteAgendamento]);
  expect(valoresGravados(tipos.controls[0])).toMatchObject({
    tipo: 'Lembrete do Agendamento',
    notificacao: { titulo: 'Lembrete Horário' },
    horasAntecedencia: 2,
  });
  // The typed title survives although the entry moves from first to second place, since entries
  // are matched by kind and not by position.
  tipos.controls[0].patchValue({ notificacao: { titulo: 'Até já' } });
  tipos.escolher([Tipo.Aniversario, Tipo.LembreteAgendamento]);
  expect(titulos()).toEqual(['Feliz Aniversário', 'Até já']);
  // Unmarking the reminder discards its entry, so marking it again brings back the template's
  // title.
  tipos.escolher([Tipo.Aniversario]);
  tipos.escolher([Tipo.Aniversario, Tipo.LembreteAgendamento]);
  expect(titulos()).toEqual(['Feliz Aniversário', 'Lembrete Horário']);
});

// Both limits are inclusive, so 15 passes where 14 and 181 fail. SituacaoPedido fails because its
// required situations begin empty, and Avulsa passes without text once it has a date.
test.each([
  [Tipo.PedidoAndamento, { minutosUltimaAtualizacao: 14 }, false],
  [Tipo.PedidoAndamento, { minutosUltimaAtualizacao: 15 }, true],
  [Tipo.PedidoAndamento, { minutosUltimaAtualizacao: 181 }, false],
  [Tipo.SituacaoPedido, {}, false],
  [Tipo.Aniversario, { notificacao: { titulo: '' } }, false],
  [Tipo.Avulsa, { notificacao: { titulo: '', conteudo: '' }, dataEnvio: new Date() }, true],
])('%s with %j can be saved: %s', (tipo, campos, valida) => {
  const tipos = new FormularioTipos();
  tipos.escolher([tipo]);
  tipos.controls[0].patchValue(campos);
  expect(tipos.valid).toBe(valida);
});

test('only the platform approves a message to all; what it has approved stays as it is', () => {
  const tipos = new FormularioTipos();
  // Looks the controls up on each call, because patchValue() replaces the groups.
  const editavel = () => ['notificacao', 'aprovada'].map((c) => tipos.at(0).get(c)!.enabled);
  tipos.escolher([Tipo.Avulsa]);
  expect(editavel()).toEqual([true, false]);
  const [entrada] = montarTipos([Tipo.Avulsa], []);
  tipos.patchValue([{ ...entrada, aprovada: true }]);
  expect(editavel()).toEqual([false, false]);
  tipos.permitirAprovar(true);
  expect(editavel()).toEqual([true, true]);
});

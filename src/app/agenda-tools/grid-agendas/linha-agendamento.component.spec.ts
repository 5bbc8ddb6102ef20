/*
 * Checks which name the line of a booking shows, with a service whose data knows a single client,
 * 'ana'.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { montarNucleo } from '../../../testing/nucleo';
import { DadosLinhasService } from '../../agenda/dados-linhas.service';
import { LinhaAgendamentoComponent } from './linha-agendamento.component';

it.each([
  ['the client, not the name that was typed before the file was chosen', 'ana', 'Ana Souza'],
  ['the typed name of who has no file', null, 'Marlene'],
])('names %s', async (_, usuario, nome) => {
  const dados$ = of({ clientes: new Map([['ana', { valor: 'ana', label: 'Ana Souza' }]]) });
  montarNucleo({ providers: [{ provide: DadosLinhasService, useValue: { dados$ } }] });
  const fixture = TestBed.createComponent(LinhaAgendamentoComponent);
  const cliente = { nome: 'Marlene', telefone: null, pet: null };
  // Both cases carry the typed name Marlene, so usuario alone makes the difference.
  fixture.componentRef.setInput('agendamento', { situacao: 'Confirmado', usuario, cliente });
  await fixture.whenStable();
  // Neither a stage nor names of services are given, which leaves the name as the sole text.
  expect((fixture.nativeElement as HTMLElement).innerText.trim()).toBe(nome);
});

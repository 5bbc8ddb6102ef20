/*
 * Tests how fields of three scheduling forms depend on one another, without templates or data.
 * formularioDe creates the component with silent services and returns its form; the tests then set
 * one control and read the others. What they see therefore comes from the subscriptions a
 * component sets up while it is created, not from a loaded record.
 */
import { provideZonelessChangeDetection, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { FormGroup } from '@angular/forms';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { Store } from '@ngxs/store';
import { NEVER } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { ESTABELECIMENTO_SELECTOR } from '../../core/tokens';
import { FormUtils } from '../../core/utils/form-utils';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import { PacotesService } from '../../finance/pacotes.service';
import { HorariosAtendimentoComponent } from './horarios-atendimento/horarios-atendimento.component';
import { InformativosServicosComponent } from './informativos-servicos/informativos-servicos.component';
import { ServicosComponent } from './servicos/servicos.component';

/** Answers every question with a stream that has nothing to say: here only the form's own rules count. */
const calado = new Proxy({}, { get: () => () => NEVER });

/**
 * Call it once per test: TestBed refuses further configuration after a component has been created,
 * and is reset between tests.
 */
function formularioDe(tela: Type<{ formulario: FormGroup }>): FormGroup {
  const servicos = [
    AgendasService,
    EstabelecimentosService,
    FidelizacaoService,
    FormUtils,
    FormatarDados,
    ModaisService,
    PacotesService,
    PermissoesService,
  ];
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: Store, useValue: { selectSnapshot: () => 'e1' } },
      { provide: ESTABELECIMENTO_SELECTOR, useValue: null },
      {
        provide: ActivatedRoute,
        useValue: { snapshot: { params: {}, paramMap: convertToParamMap({}), data: {} } },
      },
      ...servicos.map((provide) => ({ provide, useValue: calado })),
    ],
  });
  // Must come before createComponent. Without a template and imports, no child component has to be
  // built or given its own providers.
  TestBed.overrideComponent(tela, { set: { template: '', imports: [] } });
  return TestBed.createComponent(tela).componentInstance.formulario;
}

it('a question to customers says whether it must be answered; a field of their file has its own kind', () => {
  const form = formularioDe(InformativosServicosComponent);
  const { campoPreenchimento, campoCliente, tipo, obrigatorio } = form.controls;
  campoPreenchimento.setValue({ valor: true, label: 'Campo p/ Preenchimento' });
  // Choosing an option that stands for true fills in "no" as the answer, but the field is then
  // required, so emptying it makes it invalid.
  expect(obrigatorio.value).toBe(false);
  obrigatorio.setValue(null);
  expect(obrigatorio.valid).toBe(false);

  campoCliente.setValue('endereco');
  // A field of the customer's file dictates the kind, so the user cannot change it. Clearing that
  // field keeps the kind but unlocks it.
  expect([tipo.value, tipo.enabled]).toEqual(['texto-simples', false]);
  campoCliente.setValue(null);
  expect([tipo.value, tipo.enabled]).toEqual(['texto-simples', true]);

  tipo.setValue(null);
  campoPreenchimento.setValue(false);
  // Without a question to fill in, neither field is required, so both may be empty.
  expect([obrigatorio.value, obrigatorio.valid, tipo.valid]).toEqual([null, true, true]);
});

it('hours for certain services need a rule, which a stored one keeps', () => {
  const form = formularioDe(HorariosAtendimentoComponent);
  const { servicos, atendeServicos } = form.controls;
  servicos.setValue(['s1']);
  // No rule was set yet, so the first chosen service brings in true.
  expect(atendeServicos.value).toBe(true);
  // Stands for a stored record whose rule is "not these". Changing the services afterwards must
  // not turn it back to true.
  form.patchValue({ servicos: ['s2'], atendeServicos: false });
  servicos.setValue(['s2', 's3']);
  expect(atendeServicos.value).toBe(false);
  servicos.setValue(null);
  // Without services the rule is cleared and no longer required.
  expect([atendeServicos.value, atendeServicos.valid]).toEqual([null, true]);
});

it('the steps of a service say how long it takes and who does it, until there are none', () => {
  const { etapas, duracao, duracaoCliente, agendas } = formularioDe(ServicosComponent).controls;
  // Read anew at each call, in this order: both durations, the agendas, and whether duracao can be
  // edited.
  const valores = () => [duracao.value, duracaoCliente.value, agendas.value, duracao.enabled];
  const etapa = (id: string, ocupa: number) => ({
    valor: id,
    label: id,
    extras: { duracao: '00:30', ocupa, agendas: [id] },
  });
  // As stored, before the picker knows them.
  etapas.setValue(['a']);
  // A bare id carries no extras, so there is nothing to add up, yet duracao is already locked.
  expect(valores()).toEqual(['', '', null, false]);
  etapas.setValue([etapa('a', 1), etapa('b', 0)]);
  // Two steps of half an hour, the second occupying no agenda: duracao has 00:30, duracaoCliente
  // the full hour, and agendas those of both steps.
  expect(valores()).toEqual(['00:30', '01:00', ['a', 'b'], false]);
  etapas.setValue(null);
  // Removing the steps keeps the last values as a starting point and makes the fields editable
  // again.
  expect(valores()).toEqual(['00:30', '01:00', ['a', 'b'], true]);
  expect(agendas.enabled).toBe(true);
});

/*
 * Feeds terms through `criarCampoTermos` one after another and checks after each step whether the
 * form still holds the acceptance.
 */
import { FormGroup } from '@angular/forms';
import { Subject } from 'rxjs';
import { TipoTermosServicos } from '../../core/enums/estabelecimento';
import type { TermosServicos } from '../../core/establishment/estabelecimento.model';
import { criarCampoTermos } from './termos-servicos.component';

it('takes an acceptance back when the terms change under it', () => {
  const formulario = new FormGroup({});
  const termos$ = new Subject<TermosServicos | null>();
  termos$.pipe(criarCampoTermos(formulario)).subscribe();
  // Makes a new object every time, so the repeated text below shows that the content counts and
  // not the reference.
  const ler = (texto: string) => termos$.next({ tipo: TipoTermosServicos.Texto, texto });

  ler('Sem multa.');
  expect(formulario.valid).toBe(false);
  formulario.patchValue({ termosServicos: true });
  ler('Sem multa.');
  expect(formulario.value).toEqual({ termosServicos: true });
  ler('Faltas pagam o valor inteiro.');
  expect(formulario.value).toEqual({ termosServicos: false });
  expect(formulario.valid).toBe(false);

  // The field itself goes, which is why the value is an empty object and not a `false`.
  termos$.next(null);
  expect(formulario.value).toEqual({});
});

import { type AbstractControl, FormControl, FormGroup } from '@angular/forms';
import type { RespostaInformativo } from '../../core/establishment/servico.model';
import { mudanca } from '../../core/utils/mudanca';
import { escolha } from '../../forms/escolha';
import { exigir } from '../../forms/regras-campos';
import type { Pedido } from '../pedido.model';
import { criarCamposRetirada, valorAtual } from '../widgets/campos-retirada/formulario-retirada';

/** The one form of the cart's page; its sections show parts of it. */
export const criarFormularioCarrinho = () =>
  new FormGroup({
    ...criarCamposRetirada(),
    cadastrado: escolha<'sim' | 'nao'>('sim'),
    cliente: escolha<string>(),
    clienteNaoCadastrado: new FormGroup({
      nome: new FormControl<string | null>(null),
      telefone: new FormControl<string | null>(null),
      captcha: new FormControl<string | null>(null),
    }),
    fidelizacao: new FormControl<Pedido['fidelizacao']>(null),
    data: escolha<string>(),
    horario: escolha<string>(),
    pedidoOriginal: new FormControl<string | null>(null),
    justificativaCancelamento: new FormControl<string | null>(null),
    observacoes: new FormControl<string | null>(null),
    informativos: new FormControl<RespostaInformativo[] | null>(null),
  });

export type FormularioCarrinho = ReturnType<typeof criarFormularioCarrinho>;

/** The plain value of a field now, and after each change. */
export const acompanhar = <V>(campo: AbstractControl) => mudanca<V | null>(campo, true, true);

export function exigirOuLimpar(campo: AbstractControl, sim: boolean): void {
  exigir(campo, sim);
  if (!sim && campo.value) campo.setValue(null);
}

/**
 * Who has to say for whom the order is: guests always. Staff only where it has to be delivered; what customers have is
 * their own file.
 */
export function setarValidadoresCliente(
  { controls: { cadastrado, cliente, clienteNaoCadastrado } }: FormularioCarrinho,
  { equipe, obrigatorio, visitante }: Record<'equipe' | 'obrigatorio' | 'visitante', boolean>,
): void {
  const { nome, telefone, captcha } = clienteNaoCadastrado.controls;
  // A guest may sign in with the page open.
  if (!equipe) cadastrado.setValue(visitante ? 'nao' : 'sim');
  const semCadastro = valorAtual(cadastrado) === 'nao';
  exigir(cliente, obrigatorio && !semCadastro);
  exigir(nome, visitante || (obrigatorio && semCadastro));
  exigir(telefone, visitante);
  exigir(captcha, visitante);
}

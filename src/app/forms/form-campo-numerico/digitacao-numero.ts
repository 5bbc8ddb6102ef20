import type { MaskitoElement, MaskitoOptions, MaskitoPreprocessor } from '@maskito/core';
import { mascaraCampo } from '../../core/format/mask-input';
import { formatarValor, PRECISAO_VALOR, type TipoValor } from '../../core/format/numbers';
import { selecionarAoEntrar, SO_ZEROS } from '../mascarar-digitacao';

/** The code that a phone's own keyboard gives for each of its keys. */
const TECLA_DO_CELULAR = 229;
const MOVE_CURSOR = /^(Arrow|Home$|End$)/;

/**
 * How a number is typed: its digits shift in from the right. Who enters the field gets all of it selected, so that the
 * first digit begins a new number; a second tap, or an arrow key, puts the caret where a digit is to be corrected.
 */
export class DigitacaoNumero {
  /** The field was entered, and nothing typed or corrected since. */
  private entrou = false;
  /** What comes next is a number as a whole: pasted, or offered by a phone's keyboard. */
  private colando = false;
  /** Of a whole number: what is typed now are its decimals. */
  private aposVirgula = false;

  readonly mascara: MaskitoOptions = {
    ...mascaraCampo((texto) => formatarValor(texto, this.tipo()), true),
    plugins: [(campo) => this.acompanhar(campo)],
    preprocessors: [(antes, acao) => this.preparar(antes, acao)],
  };

  constructor(private readonly tipo: () => string | undefined) {}

  private get precisao(): number {
    return PRECISAO_VALOR[this.tipo() as TipoValor] ?? 0;
  }

  private acompanhar(campo: MaskitoElement): () => void {
    const pararDeSelecionar = selecionarAoEntrar(campo, (entrou) => {
      this.entrou = entrou;
      if (entrou) this.aposVirgula = false;
    });
    const escuta = new AbortController();
    let tecla = 0;

    const aoTeclar = ({ key, keyCode }: KeyboardEvent) => {
      tecla = keyCode;
      if (MOVE_CURSOR.test(key)) this.entrou = false;
    };
    const aoInserir = ({ inputType, data }: InputEvent) => {
      const varios = !!data && data.length > 1;
      this.colando =
        /From(Paste|Drop)$/.test(inputType) ||
        (varios && (tecla === TECLA_DO_CELULAR || /[.,]/.test(data)));
    };

    campo.addEventListener('keydown', aoTeclar, escuta);
    campo.addEventListener('beforeinput', aoInserir, escuta);
    return () => {
      pararDeSelecionar();
      escuta.abort();
    };
  }

  private preparar(
    { elementState, data }: Parameters<MaskitoPreprocessor>[0],
    acao: Parameters<MaskitoPreprocessor>[1],
  ): ReturnType<MaskitoPreprocessor> {
    if (acao === 'validation') return { elementState };
    const { value, selection } = elementState;
    const [inicio, fim] = selection;
    const novo = this.colando || (this.entrou && inicio === fim);
    this.entrou = false;
    // What is deleted or replaced may be the comma's place.
    if (acao !== 'insert' || novo || inicio < fim) this.aposVirgula = false;
    if (acao !== 'insert') return { elementState };

    if (data === ',' && !this.precisao) this.aposVirgula = true;
    const digitos = this.colando ? lerColado(data, this.precisao) : data.replace(/[^\d-]/g, '');
    if (!digitos || this.aposVirgula) return { elementState, data: '' };
    if (!novo && !SO_ZEROS.test(value)) return { elementState, data: digitos };
    // Zero has no digit to correct; a minus alone begins a negative number.
    const desde = !novo && inicio > 0 && value.startsWith('-') ? 1 : 0;
    return { elementState: { value, selection: [desde, value.length] }, data: digitos };
  }
}

/** "12,5" comes as a whole: read digit by digit like typing, it would be 1,25, and "150" would be 1,50. */
function lerColado(colado: string, precisao: number): string {
  const numero = colado.replace(/\D+$/, '');
  // After a point come decimals only when they are too few for thousands.
  const partes = new RegExp(`^(.*?)(?:,(\\d+)|\\.(\\d{1,${Math.max(precisao, 2)}}))?$`, 's');
  const [, inteiro, aposVirgula, aposPonto] = partes.exec(numero)!;
  const decimais = (aposVirgula ?? aposPonto ?? '').padEnd(precisao, '0').slice(0, precisao);
  return numero && inteiro.replace(/[^\d-]/g, '') + decimais;
}

import { inject, Injectable } from '@angular/core';
import { I18N } from '../tokens';
import type { Opcao } from '../utils/opcao.model';
import { formatarRetornoCsv } from './csv';
import * as datas from './dates';
import { calcularDuracao, horarioToDate, quebrarHorarios, somarDuracao } from './durations';
import { limparHtml } from './html';
import { formatarInformacao, type ChaveMascara } from './masks';
import { formatarValor, formatarValorSys } from './numbers';
import { celularToSys, paisTelefone } from './phones';
import { capitalizar, capitalizarPalavras } from './texts';

/**
 * Turns stored values into the texts that people read, and typed texts back into values, with the zone, clock and
 * language of `I18n`. Each subject has a file of plain functions beside this one; code that needs no zone may use
 * them directly. The search stands there alone: it is large, and loads where somebody searches.
 */
@Injectable({ providedIn: 'root' })
export class FormatarDados {
  private readonly i18n = inject(I18N);
  private nomesDias?: string[];
  private opcoesDias?: Opcao<number>[];

  readonly formatarValor = formatarValor;
  readonly formatarValorSys = formatarValorSys;
  readonly paisTelefone = paisTelefone;
  readonly celularToSys = celularToSys;
  readonly capitalizar = capitalizar;
  readonly capitalizarPalavras = capitalizarPalavras;
  readonly horarioToDate = horarioToDate;
  readonly somarDuracao = somarDuracao;
  readonly calcularDuracao = calcularDuracao;
  readonly quebrarHorarios = quebrarHorarios;
  readonly limparHtml = limparHtml;
  readonly formatarRetornoCsv = formatarRetornoCsv;

  /** @param padrao pattern of a phone, in place of its country's */
  formatarInformacao(chave: ChaveMascara, valor: unknown, padrao?: string | null): string {
    return formatarInformacao(chave, valor, this.i18n.OP_PAISES, padrao);
  }

  /** The stored form of a typed value; phones alone have one. */
  formatarInformacaoSys(chave: 'celular', valor: unknown): string | null {
    if (chave !== 'celular') {
      throw new Error(`Formato não implementado! formatarInformacao(${chave}, ${valor}})`);
    }
    return celularToSys(typeof valor === 'string' ? valor : '', this.i18n.OP_PAIS?.valor);
  }

  anyToDate(valor: unknown): Date | null {
    return datas.anyToDate(valor, this.i18n);
  }

  parseDate(texto: string | null | undefined, padrao = 'yyyy-MM-dd HH:mm'): Date | null {
    return datas.parseDate(texto, padrao, this.i18n);
  }

  formatarData(valor: unknown, padrao = 'dd/MM/yyyy HH:mm:ss'): string {
    return datas.formatarData(valor, padrao, this.i18n);
  }

  formatarDistanciaData(valor: unknown): string {
    return datas.formatarDistanciaData(valor, this.i18n);
  }

  calcularIdade(valor: unknown): datas.Idade {
    return datas.calcularIdade(valor, this.i18n);
  }

  getDay(data: Date | null | undefined): number | null {
    return datas.getDay(data, this.i18n);
  }

  diasSemana(): string[] {
    return (this.nomesDias ??= datas.diasSemana(this.i18n));
  }

  opcoesDiasSemana(): Opcao<number>[] {
    return (this.opcoesDias ??= this.diasSemana().map((label, valor) => ({ valor, label })));
  }

  fixTimezone(data: Date): Date {
    return datas.fixTimezone(data, this.i18n);
  }

  offsetHorario(): number {
    return datas.offsetHorario(this.i18n);
  }
}

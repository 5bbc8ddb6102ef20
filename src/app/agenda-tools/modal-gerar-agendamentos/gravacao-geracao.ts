import { inject, Injectable } from '@angular/core';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { FinanceiroService } from '../../finance/financeiro.service';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import type { ConfigPacote, LinhaGerada } from './geracao.rules';
import { type GrupoGerado, montarRegistros } from './registros-gerados.rules';

/**
 * Stores what the dialog has generated. It lives as long as the dialog, and remembers what it stored: after a failure
 * midway, the next press sends only what is missing, under the same ids.
 */
@Injectable()
export class GravacaoGeracao {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly formatar = inject(FormatarDados);

  private readonly ids = new Map<string, string>();
  private readonly gravados = new Set<string>();
  /** The last press stored only a part. */
  incompleta = false;

  async salvar(
    linhas: readonly LinhaGerada[],
    config: ConfigPacote,
    hoje: string,
    aoAvancar: (feitos: number, total: number) => void,
  ): Promise<true | null> {
    const grupos = montarRegistros(linhas, config, hoje, (chave) => this.idDe(chave));
    const faltam = grupos.filter((grupo) => !this.gravados.has(JSON.stringify(grupo)));
    const total = contar(grupos);
    const antes = total - contar(faltam);
    aoAvancar(antes, total);

    const pacotes = await this.financeiro.paraCriar(
      faltam.flatMap(({ pacote }) =>
        pacote
          ? { ...pacote, dataLancamento: this.formatar.anyToDate(pacote.pacote!.inicio)! }
          : [],
      ),
    );
    const porEnviar = [...faltam];
    let enviados = 0;
    const criados = await this.agendamentos.criarAgendamentos(
      // Either each of them has a package or none has.
      faltam.map(({ agendamentos }, i) => ({ agendamentos, junto: pacotes.slice(i, i + 1) })),
      (feitos) => {
        while (enviados < feitos) {
          const grupo = porEnviar.shift()!;
          enviados += grupo.agendamentos.length;
          this.gravados.add(JSON.stringify(grupo));
        }
        aoAvancar(antes + feitos, total);
      },
    );
    this.incompleta = !criados && this.gravados.size > 0;
    return criados;
  }

  private idDe(chave: string): string {
    const id = this.ids.get(chave) ?? this.bancoDados.gerarNovoId();
    this.ids.set(chave, id);
    return id;
  }
}

const contar = (grupos: readonly GrupoGerado[]) =>
  grupos.reduce((soma, { agendamentos }) => soma + agendamentos.length, 0);

import { inject, Injectable } from '@angular/core';
import type { Prontuario } from '../../clients/prontuario.model';
import { ProntuariosService } from '../../clients/prontuarios.service';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { RecordService } from '../../core/data/record-service';
import { FrequenciaAgendamento } from '../../core/enums/agendamento';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { repetirAgendamento, situacaoDoDia } from '../series.rules';
import { VisitasPacote } from '../visitas-pacote';
import { chaveSessao, type SessaoRepeticao } from './sessoes.rules';

/** Stores the repetitions of a booking. It lives as long as the screen: pressing again completes what is missing. */
@Injectable()
export class GravacaoRepeticoes {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly formatar = inject(FormatarDados);
  private readonly dias = inject(HojeService);
  private readonly pacotes = inject(VisitasPacote);
  private readonly permissoes = inject(PermissoesService);
  private readonly prontuarios = inject(ProntuariosService);
  private readonly registros = new RecordService<Agendamento>('agendamentos');

  /** The same session has the same id with each press, so that a lost answer doubles nothing. */
  private readonly ids = new Map<string, string>();

  /**
   * How many of them the package does not pay, for it has nothing left; null when nothing was saved.
   *
   * @param prontuario that each of them gets a copy of
   */
  async salvar(
    ag: Agendamento,
    sessoes: readonly SessaoRepeticao[],
    prontuario: Prontuario | null,
    aoAvancar: (feitas: number, total: number) => void,
  ): Promise<{ semSaldo: number } | null> {
    const frequencia = FrequenciaAgendamento.Semanal;
    const replica = { original: ag.id, frequencia, automatico: false };
    const hoje = this.dias.hoje();
    const usuario = await this.permissoes.obterIdUsuarioLogin();
    const { agendamentos: novos, semSaldo } = await this.pacotes.distribuir(
      ag.estabelecimento,
      sessoes.map((sessao, i) => ({
        ...repetirAgendamento(ag, { ...sessao, id: this.idDaSessao(i, sessoes) }, replica),
        situacao: situacaoDoDia(sessao.data, hoje),
      })),
    );
    const copias = prontuario
      ? this.prontuarios.paraCopiar(
          prontuario,
          novos.map(({ id, data, inicio }) => ({
            id,
            usuario,
            data: this.formatar.parseDate(`${data} ${inicio}`)!,
          })),
        )
      : [];
    // The first booking goes ahead: without its mark the others would belong to no series.
    const primeiro = this.registros.paraAtualizar(ag.id, { replica });
    const grupos = novos.map((novo, i) => ({
      agendamentos: [novo],
      junto: [...(i ? [] : [primeiro]), ...copias.slice(i, i + 1)],
    }));
    aoAvancar(0, novos.length);
    const criados = await this.agendamentos.criarAgendamentos(
      grupos.length ? grupos : [{ agendamentos: [], junto: [primeiro] }],
      aoAvancar,
    );
    return criados && { semSaldo };
  }

  private idDaSessao(posicao: number, sessoes: readonly SessaoRepeticao[]): string {
    const horario = chaveSessao(sessoes[posicao]);
    // Two that were moved to the same time are still two.
    const iguais = sessoes.slice(0, posicao).filter((outra) => chaveSessao(outra) === horario);
    const chave = `${horario} ${iguais.length}`;
    const id = this.ids.get(chave) ?? this.bancoDados.gerarNovoId();
    this.ids.set(chave, id);
    return id;
  }
}

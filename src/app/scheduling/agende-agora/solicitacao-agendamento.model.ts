import type { AceitacaoTermosServicos } from '../aceitacao-termos.service';
import type { FormControl, FormGroup } from '@angular/forms';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { RespostaInformativo } from '../../core/establishment/servico.model';
import type { Opcao } from '../../core/utils/opcao.model';
import type { OpcaoPacote } from '../../finance/lancamento.model';
import type { OpcaoCidade } from '../../platform/cidades.service';
import type { EtapaAgendamento } from '../agendamento.model';
import type { OpcaoHorario, ServicoEscolhido } from '../horario.model';

/** What a customer asks for: the value of the booking form, with the chosen options whole. */
export interface SolicitacaoAgendamento {
  estabelecimento: string | null;
  cidade: OpcaoCidade | null;
  /** Those that the services are bound to; ids where the free time has chosen them. */
  agendas: (OpcaoAgenda | string)[] | null;
  servicos: ServicoEscolhido[] | null;
  etapas: EtapaAgendamento[] | null;
  informativos: RespostaInformativo[] | null;
  /** "yyyy-MM-dd" */
  data: string | null;
  horario: OpcaoHorario | null;
  duracao: string | null;
  duracaoCliente: string | null;
  mostrarValor: boolean | null;
  mostrarAgendas: boolean | null;
  valor: number | null;
  /** The cashback used for it. */
  valorPago: number | null;
  termino: string | null;
  pacote: OpcaoPacote | null;
  extras: { nomePessoa?: string | null };
  pet?: Opcao<string> | null;
  /** Points that it earns; negative for cashback that it costs. */
  fidelizacao?: { pontos: number | null } | null;
  /** The checkbox, and once sent the evidence. */
  termosServicos?: boolean | AceitacaoTermosServicos | null;
}

/** A field that only some establishments have is there while they do. */
type Campos<T> = { [K in keyof T]: FormControl<NonNullable<T[K]> | null> };

export type FormularioSolicitacao = FormGroup<
  Campos<Omit<SolicitacaoAgendamento, 'extras' | 'fidelizacao' | 'termosServicos'>> & {
    extras: FormGroup<{ nomePessoa?: FormControl<string | null> }>;
    fidelizacao?: FormGroup<{ pontos: FormControl<number | null> }>;
    termosServicos?: FormControl<boolean | null>;
  }
>;

import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { subMonths } from 'date-fns/subMonths';
import type { Idade } from '../core/format/dates';
import { iguais } from '../core/utils/diff-objetos';
import { isNull } from '../core/utils/opcoes';
import type { DiaMesAno } from '../core/utils/dia-mes-ano';
import type { Opcao } from '../core/utils/opcao.model';
import type { Cliente, DadosPerfil, OpcaoCliente } from './cliente.model';

/** A client's file with what its page shows in one line each. */
export interface ClienteDetalhado extends Cliente {
  /** "yyyy-MM-dd", once the year is known. */
  dataNascimentoCompleta: string | null;
  /** "dd/MM" or "dd/MM/yyyy" */
  dataNascimento: string;
  enderecoCompleto: string;
}

/** What the ready list knows of a client's file. */
export const clienteDaOpcao = ({ valor, label, avatar, extras }: OpcaoCliente): Cliente => ({
  usuario: valor,
  nome: label,
  foto: avatar as Cliente['foto'],
  telefone: extras?.telefone,
  apelido: extras?.apelido,
  diaMesAniversario: extras?.diaMesAniversario,
});

export function detalharCliente(cliente: Cliente): ClienteDetalhado {
  const { diaMesAniversario, anoNascimento, endereco, numero, complemento, bairro } = cliente;
  const [dia, mes] = diaMesAniversario?.split('/') ?? [];
  return {
    ...cliente,
    dataNascimentoCompleta: dataCompleta({ dia, mes, ano: anoNascimento }),
    dataNascimento: diaMesAniversario
      ? [diaMesAniversario, anoNascimento].filter(Boolean).join('/')
      : '',
    enderecoCompleto: [endereco, numero, complemento, bairro].filter(Boolean).join(', '),
  };
}

/** "34 ano(s)"; null without a year, and for a day that does not exist. */
export function textoIdade(
  data: DiaMesAno | null | undefined,
  calcularIdade: (data: string) => Idade,
): string | null {
  const completa = dataCompleta(data);
  const anos = completa && calcularIdade(completa).anos;
  return typeof anos === 'number' ? `${anos} ano(s)` : null;
}

/**
 * What a client's file takes over from the own profile: what it lacks, and what the person has changed there since the
 * last copy. Everything else is as the staff has corrected it.
 */
export function copiarPerfil(
  { telefone, diaMesAniversario, anoNascimento, localizacao }: DadosPerfil,
  cliente: Partial<Cliente> | null,
): Partial<Cliente> {
  const perfil = { telefone, diaMesAniversario, anoNascimento, localizacao };
  const dados = Object.entries(perfil).filter(([, valor]) => !isNull(valor));
  const copiados = cliente?.doPerfil;
  const novos = dados.filter(([nome, valor]) => {
    const campo = nome as keyof DadosPerfil;
    return isNull(cliente?.[campo]) || (!!copiados && !iguais(valor, copiados[campo]));
  });
  return { ...Object.fromEntries(novos), doPerfil: Object.fromEntries(dados) };
}

/** What the phone change needs; `telefoneNovo` in the stored form, "+55" and digits. */
export interface TrocaTelefone {
  usuario: string;
  nome?: string | null;
  telefone?: string | null;
  telefoneNovo?: string | null;
}

/**
 * What to ask before a phone changes, or why it cannot.
 *
 * @param dono whoever else has the new phone
 * @param mudaFicha the client's file moves to the new phone, where there may be one already
 */
export function conferirTrocaTelefone(
  { nome, telefone, telefoneNovo }: TrocaTelefone,
  formatar: (telefone: string) => string,
  dono?: Pick<OpcaoCliente, 'valor' | 'label'> | null,
  mudaFicha = true,
): { pergunta: string } | { recusa: string } {
  if ((telefone || null) === (telefoneNovo || null)) {
    return { recusa: 'Telefone novo informado deve ser diferente do telefone atual!' };
  }
  const ocupado = dono && `Este telefone já está no cadastro de ${dono.label}`;
  if (ocupado && mudaFicha && dono.valor === telefoneNovo) return { recusa: `${ocupado}!` };
  const [atual, novo] = [telefone, telefoneNovo].map((numero) => (numero ? formatar(numero) : ''));
  const aviso = ocupado ? `${ocupado}. ` : '';
  return {
    pergunta: `${aviso}Você tem certeza que deseja atualizar o telefone do cliente ${nome ?? ''}, de '${atual}' para '${novo}'?`,
  };
}

/** The choices of the list's filter: the first day that counts, or none. */
export function opcoesRegistrosRecentes(hoje: string): Opcao<string | null>[] {
  const desde = (meses: number) => format(subMonths(parseISO(hoje), meses), 'yyyy-MM-dd');
  return [
    { valor: null, label: 'Todos' },
    { valor: desde(3), label: 'Últimos 3 meses' },
    { valor: desde(6), label: 'Últimos 6 meses' },
  ];
}

/** The very same list without a day: its search index stays. */
export function comRegistroDesde(
  clientes: OpcaoCliente[],
  dia: string | null | undefined,
): OpcaoCliente[] {
  return dia
    ? clientes.filter(({ extras }) => (extras?.dataUltimoRegistro ?? '') >= dia)
    : clientes;
}

/** Where a client is found by what somebody types; the phone also by staff who do not see it. */
export const CAMPOS_BUSCA_CLIENTE = ['label', 'extras.apelido', 'extras.telefone'];
export const CAMPOS_BUSCA_CLIENTE_PETS = [...CAMPOS_BUSCA_CLIENTE, 'extras.nomePets'];

function dataCompleta(data: DiaMesAno | null | undefined): string | null {
  return data?.dia && data.mes && data.ano ? `${data.ano}-${data.mes}-${data.dia}` : null;
}

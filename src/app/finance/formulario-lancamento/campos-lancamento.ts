import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Timestamp } from 'firebase/firestore';
import { SituacoesPagamento, TipoLancamento } from '../../core/enums/financeiro';
import { escolha } from '../../forms/escolha';
import { grupoPagamento } from '../widgets/campos-pagamento.component';

/** The form of an entry. What it begins with is a payment that was just taken. */
export const camposLancamento = (agora: Date) =>
  new FormGroup({
    dataLancamento: new FormControl<Date | Timestamp | null>(agora, Validators.required),
    tipo: escolha<TipoLancamento>(TipoLancamento.Entrada, Validators.required),
    categorias: escolha<string[]>(),
    agendaDestino: escolha<string>(),
    cliente: escolha<string>(),
    pacote: grupoPacote(),
    descricao: new FormControl<string | null>(null, Validators.required),
    valor: new FormControl<number | null>(null, Validators.required),
    situacaoPagamento: escolha<SituacoesPagamento>(SituacoesPagamento.Pago, Validators.required),
    dataSituacaoPagamento: new FormControl<Date | Timestamp | null>(agora),
    pgto: grupoPagamento(),
    fatura: new FormGroup({
      estabelecimento: escolha<string>(),
      recorrente: escolha<boolean>(false),
      assinatura: new FormControl<string | null>(null),
    }),
    // What it belongs to comes from where the form was opened, and is not on the screen.
    agendas: new FormControl<string[] | null>(null),
    agendamentos: new FormControl<string[] | null>(null),
    itemExtra: new FormControl<boolean | null>(false),
  });

const grupoPacote = () =>
  new FormGroup({
    inicio: new FormControl<string | null>(null),
    termino: new FormControl<string | null>(null),
    servico: escolha<string>(),
    sessoes: new FormControl<number | null>(null),
    valorSessao: new FormControl<number | null>(null),
  });
export type GrupoPacote = ReturnType<typeof grupoPacote>;

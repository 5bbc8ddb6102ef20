import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Store } from '@ngxs/store';
import { filter, firstValueFrom, map, take, type Subscription } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { ErroRequisicao } from '../../core/data/request';
import { SEM_CONEXAO } from '../../core/data/writes';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { NavegarPara, VoltarParaTelaAnterior } from '../../core/navigation/navegacao.actions';
import { comLimite } from '../../core/utils/com-limite';
import type { Cardapio } from '../cardapio-publicado.model';
import { avisoPedidoMudou, faltasEstoque, temProdutos } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { motivoSemPedidos } from '../pedido.rules';
import { PedidosService } from '../pedidos.service';
import { DadosCarrinho, type VisaoCarrinho } from './dados-carrinho';

/** So long a lost answer may still show in the cart before anybody is told of a failure. */
const ESPERA_RESPOSTA = 3_000;
/** What was chosen last still changes the fee. */
const ANTES_DE_SALVAR = 500;

const CADASTRADO_SEM_LOGIN =
  'Seu pedido foi cadastrado com sucesso, porém esta Aguardando Confirmação, entraremos em contato através de seu Whatsapp para confirmar sua identificação e lhe manter atualizado sobre seu pedido, ou se preferir faça o login com este mesmo número de telefone e acompanhe seu pedido através do aplicativo!';

/** Sends the order in progress, once, or deletes it. */
@Injectable()
export class EnvioCarrinho {
  private readonly clientes = inject(ClientesService);
  private readonly dados = inject(DadosCarrinho);
  private readonly destroyRef = inject(DestroyRef);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly store = inject(Store);
  private readonly comLoading = comLoading();

  /** The server empties the cart with the order that it takes, also when its answer gets lost. */
  private readonly esvaziado$ = this.pedidos.obterPedidoAndamento().pipe(
    filter((carrinho) => !carrinho),
    map(() => true),
    take(1),
  );
  private perguntando = false;
  private semResposta?: Subscription;

  async excluir(): Promise<void> {
    const sim = await this.modais.confirmacao(
      'Você tem certeza que deseja excluir este pedido?',
      'Atenção',
    );
    if (!sim) return;
    this.dados.enviando = true;
    const excluido = await this.comLoading('Excluindo...', () =>
      this.pedidos.excluirPedidoAndamento(),
    );
    this.dados.enviando = !!excluido;
    if (excluido) this.store.dispatch(new VoltarParaTelaAnterior());
  }

  async concluir(visao: VisaoCarrinho): Promise<void> {
    if (this.perguntando || this.comLoading.ocupado()) return;
    const motivo = motivoSemPedidos(visao.config, visao.foraHorario);
    if (motivo) return this.modais.alerta(motivo);
    if (!visao.equipe && !(await this.perguntar())) return;

    this.semResposta?.unsubscribe();
    const concluido = await this.comLoading('Concluíndo pedido...', () => this.enviar(visao), {
      aoFalhar: (erro) => this.explicarFalha(erro, visao),
    });
    if (concluido) await this.abrirPedidos(visao);
  }

  private async perguntar(): Promise<boolean> {
    this.perguntando = true;
    try {
      const pergunta = 'Você tem certeza que deseja Concluir este Pedido?';
      return !!(await this.modais.confirmacao(pergunta, 'Atenção'));
    } catch {
      // The first moments of the app, and the network is gone: there are no dialogs yet.
      this.modais.mostrarErro(new Error(SEM_CONEXAO));
      return false;
    } finally {
      this.perguntando = false;
    }
  }

  /** False when the cart could not be saved; it throws when the customer has to look at it first. */
  private async enviar({ cardapio, visitante }: VisaoCarrinho): Promise<boolean> {
    await new Promise((resolve) => setTimeout(resolve, ANTES_DE_SALVAR));
    const visto = this.dados.lerPedido();
    if (temProdutos(visto)) {
      const salvo = await this.dados.salvar(true);
      // Another window may just have sent it: the server knows.
      if (!salvo && temProdutos(this.dados.lerPedido())) return false;
      if (salvo) this.conferir(salvo, cardapio);
    }
    this.dados.enviando = true;
    await this.pedidos.concluirPedido().catch(async (erro) => {
      const perdida = erro instanceof ErroRequisicao && !visitante;
      if (!perdida || !(await this.foiRecebido())) throw erro;
    });
    this.guardarRespostas(visto);
    return true;
  }

  /** Throws what the customer has to know before the order is sent; a change is told once. */
  private conferir(salvo: Pedido, cardapio: Cardapio | null): void {
    const { mudancaPorDizer } = this.dados;
    this.dados.mudancaPorDizer = null;
    if (mudancaPorDizer) throw new Error(avisoPedidoMudou(salvo.valor, mudancaPorDizer.sumiram));
    const faltas = cardapio ? faltasEstoque(salvo.itens, cardapio) : [];
    if (faltas.length) throw new Error(faltas.join('\n'));
  }

  private foiRecebido(): Promise<boolean> {
    return comLimite(firstValueFrom(this.esvaziado$), ESPERA_RESPOSTA, false);
  }

  /** The order has been taken: nobody waits for it, and its failure is none of the order. */
  private guardarRespostas({ cliente, informativos }: Partial<Pedido>): void {
    this.clientes
      .atualizarCamposCadastroClienteInformativos(cliente, informativos)
      .catch((erro) => console.error('guardarRespostas', erro));
  }

  private explicarFalha(erro: unknown, visao: VisaoCarrinho): void {
    this.dados.enviando = false;
    this.dados.recusado$.next();
    this.dados.formulario.controls.clienteNaoCadastrado.controls.captcha.reset();
    this.modais.mostrarErro(erro);
    if (!(erro instanceof ErroRequisicao) || visao.visitante) return;
    this.semResposta = this.esvaziado$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.abrirPedidos(visao));
  }

  private async abrirPedidos({
    estabelecimento: e,
    equipe,
    visitante,
  }: VisaoCarrinho): Promise<void> {
    const destino = equipe ? `/e/${e}/r/gestao` : `/e/${e}/r/pedidos`;
    const caminho = visitante ? '/cadastro/login' : destino;
    await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho, nivel: -1 })));
    if (visitante) await this.modais.alerta(CADASTRADO_SEM_LOGIN, 'Pedido Cadastrado');
  }
}

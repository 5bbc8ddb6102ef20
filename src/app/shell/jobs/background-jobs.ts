import { atualizarToken } from './atualizar-token.job';
import { cadastrarCliente } from './cadastrar-cliente.job';
import { clientesPendentes } from './clientes-pendentes.job';
import { configurarNotificacoes } from './configurar-notificacoes.job';
import { dialogosEquipe } from './dialogos-equipe.job';
import { diferencaHorarioServidor } from './diferenca-horario-servidor.job';
import { imagensPerdidas } from './imagens-perdidas.job';
import { imprimirPedidos } from './imprimir-pedidos.job';
import { notificacoesFirestore } from './notificacoes-firestore.job';
import { notificacoesMessaging } from './notificacoes-messaging.job';
import { realizarRetentativaLogin } from './realizar-retentativa-login.job';
import { revisaoApple } from './revisao-apple.job';
import { sistemaManutencao } from './sistema-manutencao.job';
import { solicitarAceitacaoTermosUso } from './solicitar-aceitacao-termos-uso.job';
import { tokenNotificacoes } from './token-notificacoes.job';
import { uploadImagens } from './upload-imagens.job';
import { verificarSugerirAtualizacao } from './verificar-sugerir-atualizacao.job';
import { visualizarNotificacao } from './visualizar-notificacao.job';

/** All but those that the first screen waits for; they load beside it. */
export const BACKGROUND_JOBS = {
  imagensPerdidas,
  uploadImagens,
  configurarNotificacoes,
  notificacoesFirestore,
  notificacoesMessaging,
  visualizarNotificacao,
  tokenNotificacoes,
  solicitarAceitacaoTermosUso,
  realizarRetentativaLogin,
  cadastrarCliente,
  clientesPendentes,
  verificarSugerirAtualizacao,
  atualizarToken,
  sistemaManutencao,
  diferencaHorarioServidor,
  revisaoApple,
  imprimirPedidos,
  dialogosEquipe,
};

import { atualizarToken } from './atualizar-token.job';
import { cadastrarCliente } from './cadastrar-cliente.job';
import { configurarNotificacoes } from './configurar-notificacoes.job';
import { diferencaHorarioServidor } from './diferenca-horario-servidor.job';
import { realizarRetentativaLogin } from './realizar-retentativa-login.job';
import { revisaoApple } from './revisao-apple.job';
import { sistemaManutencao } from './sistema-manutencao.job';
import { solicitarAceitacaoTermosUso } from './solicitar-aceitacao-termos-uso.job';
import { uploadImagens } from './upload-imagens.job';

/** All but those that the first screen waits for; they load beside it. */
export const BACKGROUND_JOBS = {
  uploadImagens,
  configurarNotificacoes,
  solicitarAceitacaoTermosUso,
  realizarRetentativaLogin,
  cadastrarCliente,
  atualizarToken,
  sistemaManutencao,
  diferencaHorarioServidor,
  revisaoApple,
};

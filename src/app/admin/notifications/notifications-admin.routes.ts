import type { Routes } from '@angular/router';
import { telaEquipe } from '../../forms/config-rotas';
import { emConstrucao } from '../../shell/em-construcao/em-construcao.routes';

const regra = { ...telaEquipe('administrador'), ...emConstrucao };
const credito = { ...telaEquipe('administradorGeral'), ...emConstrucao };

export default [
  { path: 'configuracaoNotificacoes/adicionar', ...regra },
  { path: 'configuracaoNotificacoes/adicionar/:clonar', ...regra },
  { path: 'configuracaoNotificacoes/:id', ...regra },
  { path: 'creditoNotificacoes/adicionar', ...credito },
  { path: 'creditoNotificacoes/:id', ...credito },
] satisfies Routes;

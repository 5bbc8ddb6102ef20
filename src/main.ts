import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/shell/app.component';
import { appConfig } from './app/shell/app.config';

bootstrapApplication(AppComponent, appConfig).catch((erro) => {
  console.error(erro);
  oferecerNovaTentativa();
});

/** Most often the network went away in the middle of the start, and nothing of the app runs that could say so. */
function oferecerNovaTentativa(): void {
  const tentar = document.createElement('button');
  tentar.textContent = 'Tentar novamente';
  tentar.addEventListener('click', () => location.reload());
  const aviso = document.querySelector('.abrindo');
  aviso?.setAttribute('role', 'alert');
  aviso?.replaceChildren(
    'Não foi possível abrir o aplicativo, verifique sua conexão com a Internet!',
    tentar,
  );
}

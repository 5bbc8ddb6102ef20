import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/shell/app.component';
import { appConfig } from './app/shell/app.config';
import { buscarCodigo } from './app/shell/start-up/primeira-tela';

/** In the page itself, which also needs it when this file does not arrive. */
declare function oferecerNovaTentativa(): void;

buscarCodigo();
bootstrapApplication(AppComponent, appConfig).catch((erro) => {
  console.error(erro);
  oferecerNovaTentativa();
});

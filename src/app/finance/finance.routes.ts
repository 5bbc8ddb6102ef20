import type { Routes } from '@angular/router';
import emConstrucao from '../shell/em-construcao/em-construcao.routes';
import conta from './financeiro.routes';

/** The money of an establishment. */
export default [...conta, ...emConstrucao] satisfies Routes;

import { Injectable, inject } from '@angular/core';
import { AuthService } from '../identity/auth.service';
import { Firebase } from './firebase';

/** Server functions through the back end's own client, loaded on first use. */
@Injectable({ providedIn: 'root' })
export class FunctionsService {
  private readonly auth = inject(AuthService);
  private readonly app = inject(Firebase).app;

  /** A fresh identity token, or null when nobody is signed in. */
  atualizarAutenticacao(): Promise<string | null> {
    return this.auth.atualizarAutenticacao();
  }

  async executarFuncao<T>(nome: string, dados: unknown): Promise<T> {
    const { getFunctions, httpsCallable } = await import('firebase/functions');
    const { data } = await httpsCallable<unknown, T>(getFunctions(this.app), nome)(dados);
    return data;
  }
}

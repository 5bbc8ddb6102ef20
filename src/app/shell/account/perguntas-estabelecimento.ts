import { inject } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { type Observable, switchMap, tap } from 'rxjs';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import type {
  InformativoServico,
  RespostaInformativo,
} from '../../core/establishment/servico.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { validarInformativosObrigatorios } from '../../scheduling/informativos.rules';

/**
 * What the current establishment asks of its clients; null for nothing. The control that holds the answers is guarded
 * by the same questions. Call it while the screen is created.
 */
export function perguntasEstabelecimento(
  respostas: FormControl<RespostaInformativo[] | null>,
): Observable<InformativoServico[] | null> {
  const estabelecimentos = inject(EstabelecimentosService);
  return inject(PermissoesService).estabelecimento$.pipe(
    switchMap((id) =>
      estabelecimentos
        .obterEstabelecimento(id)
        .pipe(
          switchMap((atual) =>
            estabelecimentos.obterInformativosServicos(id, atual?.informativos ?? []),
          ),
        ),
    ),
    tap((perguntas) => {
      respostas.setValidators(perguntas ? validarInformativosObrigatorios(perguntas) : null);
      if (perguntas) respostas.updateValueAndValidity();
      else respostas.setValue(null);
    }),
  );
}

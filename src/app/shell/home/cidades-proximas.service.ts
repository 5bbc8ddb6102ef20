/*
 * Dispatches the location query, reads the user's position back from the store and ranks the given
 * cities by their distance from it. It also wraps the permission check and request, so that
 * screens need not touch the geolocation service.
 */
import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { Geolocalizacao } from '../../media/maps/geolocalizacao.service';
import type { OpcaoCidade } from '../../platform/cidades.service';
import { ConsultarLocalizacaoUsuario } from '../states/estabelecimentos.actions';
import { EstabelecimentosState } from '../states/estabelecimentos.state';
import { cidadesProximas } from './diretorio.rules';

/** Where the user is, as far as the directory wants to know. */
@Injectable({ providedIn: 'root' })
export class CidadesProximasService {
  private readonly geolocalizacao = inject(Geolocalizacao);
  private readonly store = inject(Store);
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /** The cities with establishments, the nearest first; null without a position. */
  async buscar(cidades: OpcaoCidade[]): Promise<OpcaoCidade[] | null> {
    // Must complete before the snapshot below is taken, which could otherwise still hold an older
    // position.
    await firstValueFrom(this.store.dispatch(new ConsultarLocalizacaoUsuario()));
    const usuario = this.store.selectSnapshot(EstabelecimentosState.localicacao);
    if (!usuario) return null;
    const ativos = await firstValueFrom(
      this.estabelecimentos.obterTodasOpcoesEstabelecimentos(null, true),
    );
    // `cidadesProximas` knows nothing of the user: this callback binds the position, and a city
    // with no finite distance is left out.
    return cidadesProximas(cidades, ativos, (lugar) =>
      this.geolocalizacao.distancia(usuario, lugar),
    );
  }

  /**
   * True while the permission has not been granted.
   */
  async podePerguntar(): Promise<boolean> {
    return !(await this.geolocalizacao.permissaoConcedida());
  }

  async solicitarPermissao(): Promise<void> {
    await this.geolocalizacao.solicitarPermissaoLocalizacao();
  }
}

import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { DeviceState } from '../core/device/device.state';
import { I18N } from '../core/tokens';
import { EstabelecimentosState } from '../shell/states/estabelecimentos.state';

/** When, where and on what somebody accepted an establishment's terms. */
export interface AceitacaoTermosServicos {
  dataAceitacao: Date;
  /** JSON texts. */
  device: string;
  localizacao: string;
}

/** Stamps the acceptance that goes with a booking or an order. */
@Injectable({ providedIn: 'root' })
export class AceitacaoTermosService {
  private readonly i18n = inject(I18N);
  private readonly store = inject(Store);

  registrar(): AceitacaoTermosServicos {
    return {
      dataAceitacao: this.i18n.obterHorarioAtual(),
      device: JSON.stringify(this.store.selectSnapshot(DeviceState.device)),
      localizacao: JSON.stringify(this.store.selectSnapshot(EstabelecimentosState.localicacao)),
    };
  }
}

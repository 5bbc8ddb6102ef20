import type { ConfigAgendamento } from '../../../core/establishment/estabelecimento.model';
import { configPadraoAgendamentos } from '../../../core/establishment/estabelecimento.rules';

/** The stored settings with a default for each one that is missing. One that was emptied stays empty. */
export function comPadroes<T extends ConfigAgendamento>(config: T): T {
  const { mostrarBotaoCancelamento: horas } = config;
  return {
    ...configPadraoAgendamentos,
    ...config,
    // Old records say only whether customers may cancel.
    ...(typeof horas === 'boolean' && {
      mostrarBotaoCancelamento: horas ? configPadraoAgendamentos.mostrarBotaoCancelamento : 0,
    }),
  };
}

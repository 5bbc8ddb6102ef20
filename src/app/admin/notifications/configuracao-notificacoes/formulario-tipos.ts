/*
 * Keeps a form array with one group for each chosen kind, its controls and validators built from
 * TIPOS_NOTIFICACAO. Both ways in, a loaded list through patchValue() and a new choice through
 * escolher(), end in rebuilding the groups, and travar() then applies the approval lock to each.
 */
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import type { TipoNotificacaoCliente } from '../../../core/enums/notificacao';
import { converterOptionValor } from '../../../core/utils/opcoes';
import { escolha } from '../../../forms/escolha';
import type { TipoNotificacaoConfig } from '../../../core/notifications/notificacao.model';
import { type CampoTipo, montarTipos, TIPOS_NOTIFICACAO } from '../tipos-notificacao.rules';

/** The entries of the chosen kinds: whatever list the form is given, there is one group for each. */
export class FormularioTipos extends FormArray<FormGroup> {
  /** Whether the person may approve messages to all; who may not, can't change what is approved. */
  private podeAprovar = false;

  constructor() {
    super([]);
  }

  /**
   * Rebuilds the groups because the inherited method only fills those that already exist. The
   * steps are silent and one update follows at the end, so listeners never see a half-built list.
   */
  override patchValue(tipos: TipoNotificacaoConfig[] | null): void {
    this.clear({ emitEvent: false });
    for (const tipo of tipos ?? []) {
      // A kind without a model has no fields to build from and is left out.
      if (!(tipo.tipo in TIPOS_NOTIFICACAO)) continue;
      const grupo = grupoDoTipo(tipo.tipo);
      grupo.patchValue(tipo);
      // Has to come after the values are set, as the lock depends on the value of aprovada.
      this.travar(grupo);
      this.push(grupo, { emitEvent: false });
    }
    this.updateValueAndValidity();
  }

  /** Kinds that stay keep what was typed; new ones begin with their template. */
  escolher(tipos: readonly TipoNotificacaoCliente[]): void {
    // The raw value includes locked controls, which value would omit.
    const atuais = this.getRawValue() as TipoNotificacaoConfig[];
    // The order counts too. An equal list leaves the groups, and what is bound to them, untouched.
    if (atuais.map(({ tipo }) => tipo).join() !== tipos.join()) {
      this.patchValue(montarTipos(tipos, atuais));
    }
  }

  permitirAprovar(podeAprovar: boolean): void {
    this.podeAprovar = podeAprovar;
    for (const grupo of this.controls) this.travar(grupo);
  }

  private travar(grupo: FormGroup): void {
    const aprovada = grupo.get('aprovada');
    if (!aprovada) return;
    // Unlocks first, so that a lock from an earlier permission doesn't remain.
    grupo.enable({ emitEvent: false });
    if (this.podeAprovar) return;
    // An approved message is locked whole; otherwise only the approval itself is.
    const travado = converterOptionValor(aprovada.value) === true ? grupo : aprovada;
    travado.disable({ emitEvent: false });
  }
}

function grupoDoTipo(tipo: TipoNotificacaoCliente): FormGroup {
  const { campos, semTextoObrigatorio } = TIPOS_NOTIFICACAO[tipo];
  const texto = () =>
    new FormControl<string | null>(null, semTextoObrigatorio ? null : Validators.required);
  return new FormGroup({
    tipo: new FormControl(tipo),
    notificacao: new FormGroup({ titulo: texto(), conteudo: texto() }),
    ...Object.fromEntries(campos.map((campo) => [campo.campo, controleDe(campo)])),
  });
}

/**
 * Limits are compared with undefined, so a limit of 0 would still be applied.
 */
function controleDe({ padrao, obrigatorio, minimo, maximo }: CampoTipo) {
  return escolha<unknown>(padrao, [
    ...(obrigatorio ? [Validators.required] : []),
    ...(minimo === undefined ? [] : [Validators.min(minimo)]),
    ...(maximo === undefined ? [] : [Validators.max(maximo)]),
  ]);
}

/*
 * Edits one address and reports it to the form. What the form writes is spread by converter over
 * the texts, the parts and the point; what the user does changes the same state and calls alterar,
 * which runs salvarAlteracoes after a pause. That method builds the address and passes it on only
 * if it differs from the current value. Complete parts win over the text, so typing a text has to
 * drop them.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { addIcons } from 'ionicons';
import { add, mapOutline } from 'ionicons/icons';
import { FICAR_ABERTO } from '../../../core/dialogs/modais.service';
import type { Endereco, EnderecoCompleto } from '../../../core/location/endereco.model';
import { diffObjetos } from '../../../core/utils/diff-objetos';
import { CampoComMapa } from '../campo-com-mapa';
import { juntarPartes, montarEndereco, temPartesObrigatorias } from '../endereco.rules';
import { GeoMapaComponent } from '../geo-mapa/geo-mapa.component';

/**
 * Stands for null in comparisons, so that no address and one with nothing in it count as equal.
 */
const VAZIO: Endereco = {
  endereco: null,
  localizacao: null,
  pontoReferencia: null,
  completo: null,
};

/** An address: typed as one text, or part by part in a dialog, with its point on the map. */
@Component({
  selector: 'geo-campo-endereco',
  imports: [GeoMapaComponent, IonButton, IonIcon, IonInput, IonTextarea],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './geo-campo-endereco.component.html',
  styleUrls: ['../campo-com-mapa.css', './geo-campo-endereco.component.css'],
})
export class GeoCampoEnderecoComponent extends CampoComMapa<Endereco> {
  /** The address has to be given part by part. */
  readonly completo = input(false, { transform: booleanAttribute });

  protected readonly texto = signal('');
  protected readonly referencia = signal('');
  private partes: EnderecoCompleto | null = null;

  constructor() {
    super();
    addIcons({ add, mapOutline });
  }

  protected override converter(escrito: unknown): Endereco | null {
    const valor = super.converter(escrito);
    // Set before the texts, which depend on whether there are parts.
    this.partes = valor?.completo ?? null;
    this.ponto.set(valor?.localizacao ?? null);
    // Where parts are wanted, a text without them is no answer.
    const textos = this.completo() && !this.partes ? null : valor;
    this.texto.set(textos?.endereco ?? '');
    this.referencia.set(textos?.pontoReferencia ?? '');
    return valor;
  }

  protected digitarEndereco(texto: string): void {
    this.texto.set(texto);
    // The parts would write their own text over this one.
    this.partes = null;
    this.alterar();
  }

  protected digitarReferencia(pontoReferencia: string): void {
    this.referencia.set(pontoReferencia);
    // Does nothing without parts. Otherwise it makes a new object, as the old one may still belong
    // to the value that salvarAlteracoes compares with.
    this.partes &&= { ...this.partes, pontoReferencia };
    this.alterar();
  }

  protected async abrirModalEnderecoCompleto(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<EnderecoCompleto>(
      () =>
        import('./geo-modal-endereco-completo.component').then(
          (m) => m.GeoModalEnderecoCompletoComponent,
        ),
      { enderecoCompleto: this.partes },
      FICAR_ABERTO,
    );
    // Closing in another way leaves the field as it was.
    if (role !== 'salvar' && role !== 'limpar') return;
    this.partes = (role === 'salvar' && data) || null;
    // An old text left here would still make an address after "limpar"; after "salvar" the parts
    // write it again.
    this.texto.set('');
    this.referencia.set(this.partes?.pontoReferencia ?? '');
    this.alterar();
  }

  protected override salvarAlteracoes(): void {
    if (temPartesObrigatorias(this.partes)) this.texto.set(juntarPartes(this.partes));
    const endereco = montarEndereco({
      localizacao: this.ponto(),
      endereco: this.texto(),
      pontoReferencia: this.referencia(),
      completo: this.partes,
    });
    // A reference typed alone builds null, which is compared as VAZIO with an empty value: no
    // difference, so nothing is reported.
    if (diffObjetos(endereco ?? VAZIO, { ...VAZIO, ...this.valor() })) this.mudar(endereco);
  }
}

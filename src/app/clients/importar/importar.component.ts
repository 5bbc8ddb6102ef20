/*
 * Offers the phone's contacts that are not clients yet, page by page and searchable, and imports
 * the marked ones. The contacts are loaded once and compared with the stream of clients, so an
 * imported contact drops out as soon as that stream delivers its client. From the remaining ones
 * dados$ derives the page choices and the visible page, driven by the search text and the
 * paginacao control. importar asks first, then saves, then clears the marks.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { BehaviorSubject, combineLatest, from, map, switchMap } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { buscarEnquantoDigita } from '../../core/format/search';
import { FormatarDados } from '../../core/format/formatar-dados';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import { FormCampoMarcarItensComponent } from '../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ClientesService } from '../clientes.service';
import { contatosNovos, opcoesPaginacao, paginaContatos, type Contato } from '../contatos.rules';

/** Contacts of the phone become clients. */
@Component({
  selector: 'app-importar',
  imports: [
    AsyncPipe,
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonContent,
    IonSearchbar,
    IonToolbar,
    NavCabecalhoComponent,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './importar.component.html',
})
export class ImportarComponent {
  private readonly clientes = inject(ClientesService);
  private readonly comLoading = comLoading();
  private readonly formatar = inject(FormatarDados);
  private readonly formUtils = inject(FormUtils);
  private readonly modais = inject(ModaisService);

  /**
   * paginacao reaches paginaContatos as the place where the visible page begins, with 0 for the
   * start of the list. contatos holds the marked contacts themselves, not their numbers, and null
   * when there are none.
   */
  protected readonly formulario = new FormGroup({
    paginacao: new FormControl<unknown>(0),
    contatos: new FormControl<Contato[] | null>(null, Validators.required),
  });
  /**
   * A BehaviorSubject, since combineLatest below gives nothing until each source has a value: the
   * empty text lets the list appear before anybody has typed.
   */
  private readonly buscar$ = new BehaviorSubject('');

  /**
   * Waits for both the contacts and the clients, then runs again with each new list of clients.
   * The clients' phones go into a Set and the contacts' numbers are put through the formatter, so
   * "(51) 98888-0010" can match "+5551988880010". The result is shared because dados$ uses it in
   * two places.
   */
  private readonly novos$ = combineLatest([
    from(
      this.comLoading('Carregando...', () => this.clientes.carregarContatos(), {
        aoFalhar: (erro) => console.error('contatosNovos$', erro),
      }),
    ),
    this.clientes.obterOpcoesCliente(),
  ]).pipe(
    map(([contatos, clientes]) =>
      contatosNovos(contatos, new Set(clientes.map(({ extras }) => extras?.telefone)), (numero) =>
        this.formatar.formatarInformacaoSys('celular', numero),
      ),
    ),
    compartilhar(),
  );

  /**
   * The page choices follow from the number of all new contacts, not from the hits of a search.
   * switchMap drops a search still running when the text or the contacts change, so late hits
   * cannot replace newer ones. Choosing another page cuts the found contacts anew without
   * searching again.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    novos: this.novos$,
    opcoesPaginacao: this.novos$.pipe(map(({ length }) => opcoesPaginacao(length))),
    listados: combineLatest([
      combineLatest([this.novos$, this.buscar$]).pipe(
        switchMap(([novos, texto]) => buscarEnquantoDigita(texto, novos, ['nome', 'numero'])),
      ),
      mudanca<number | null>(this.formulario.controls.paginacao, true, true),
    ]).pipe(map(([achados, inicio]) => paginaContatos(achados, inicio))),
  });

  protected buscar(texto: string): void {
    // Goes back to the start before the new text is sent, so that its hits are not cut at the page
    // chosen for the previous text.
    this.formulario.controls.paginacao.setValue(0);
    this.buscar$.next(texto);
  }

  protected async importar(): Promise<void> {
    // The list is taken before the question is asked, so what is saved is what was counted in it.
    // One contact gives "o contato selecionado", two give "os 2 contatos selecionados".
    const contatos = this.formulario.value.contatos ?? [];
    const quais =
      contatos.length === 1
        ? 'o contato selecionado'
        : `os ${contatos.length} contatos selecionados`;
    const sim = await this.modais.confirmacao(
      `Você tem certeza que deseja impoportar ${quais}?`,
      'Atenção',
    );
    if (!sim) return;
    // The result decides what happens to the marks: without a truthy one they stay, and the import
    // can be started again with the same selection.
    const salvos = await this.comLoading('Salvando...', () =>
      this.clientes.importarContatos(contatos),
    );
    // They leave the list, which would look like a required field that somebody has emptied.
    if (salvos) this.formulario.controls.contatos.reset();
  }
}

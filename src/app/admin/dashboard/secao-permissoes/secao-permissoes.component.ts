/*
 * Lists administrators and professionals, each row a link to its own page. The two lists differ in
 * who may use them: administrators can be added or opened just when dados says administradorGeral,
 * while the list of professionals has no such condition. Otherwise the add link is null and the
 * rows are disabled without an arrow, though still shown. Both use usuario to tell records apart
 * and to build the address.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../../core/establishment/profissionais.service';
import { InfoAgendasComponent } from '../../../scheduling/widgets/info-agendas.component';
import { Secao, SECAO } from '../secao';

/** Who administers the establishment, and who works in it. */
@Component({
  selector: 'app-secao-permissoes',
  imports: [InfoAgendasComponent, SECAO, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-secao-painel titulo="Permissões / Regras Acesso">
      <app-lista-registros
        titulo="Administradores"
        vazio="Nenhum administrador cadastrado até o momento!"
        daPlataforma
        [adicionar]="dados().administradorGeral ? url() + '/administradores/adicionar' : null"
      >
        <ion-item
          *registro="let administrador of administradores(); chave: 'usuario'"
          button
          detailIcon="pencil"
          [detail]="dados().administradorGeral ?? false"
          [disabled]="!dados().administradorGeral"
          [navLink]="url() + '/administradores/' + administrador.usuario"
        >
          <ion-label>
            <strong>{{ administrador.nome }}</strong>
            <p>{{ administrador.dataCadastro | utilsFormatarData: 'dd/MM/yyyy HH:mm:ss' }}</p>
          </ion-label>
        </ion-item>
      </app-lista-registros>

      <app-lista-registros
        titulo="Profissionais / Permissões"
        vazio="Nenhum profissional cadastrado até o momento!"
        [adicionar]="url() + '/profissionais/adicionar'"
      >
        <ion-item
          *registro="let profissional of profissionais$; chave: 'usuario'"
          button
          detail
          detailIcon="pencil"
          [navLink]="url() + '/profissionais/' + profissional.usuario"
        >
          <ion-label>
            <strong>{{ profissional.nome }}</strong>
            <p><app-info-agendas label="" separador=", " [agendas]="profissional.agendas" /></p>
          </ion-label>
        </ion-item>
      </app-lista-registros>
    </app-secao-painel>
  `,
  styleUrl: '../painel.css',
})
export class SecaoPermissoesComponent extends Secao {
  /**
   * A field of its own because administradores asks for its stream later, when the template first
   * reads it; the other service is needed just once, while the fields are being set.
   */
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * A signal that holds a stream, so the template calls it and hands the result to the row
   * directive, which takes a stream and not a list. Another establishment gives another stream.
   */
  protected readonly administradores = computed(() =>
    this.estabelecimentos.obterAdministradores(this.estabelecimento()),
  );
  /**
   * Takes no id and is passed to the row directive without a call.
   */
  protected readonly profissionais$ = inject(ProfissionaisService).obterProfissionais();
}

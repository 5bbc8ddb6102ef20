import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { isNull } from '../core/utils/opcoes';
import type { RespostaInformativo } from '../scheduling/agendamento.model';
import type { Cadastro } from '../shell/account/cadastro.model';
import type { Cliente } from './cliente.model';

/** The client files of the current establishment. */
@Injectable({ providedIn: 'root' })
export class ClientesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly permissoes = inject(PermissoesService);

  private readonly clientes = new RecordService<Cliente>('clientes', {
    chave: 'usuario',
    imagens: ['foto'],
    manter: 'registros',
  });

  obterCliente(id: string | null | undefined): Observable<Cliente | null> {
    return this.clientes.obter(id);
  }

  /**
   * Makes the signed-in person a client of the establishment, or renews the own file. What the staff filled in stays
   * where the profile has nothing to say, and so does the e-mail.
   */
  async cadastrarCliente(
    estabelecimento: string | null | undefined,
    perfil: Cadastro | null | undefined,
    cliente?: Cliente | null,
  ): Promise<unknown> {
    if (!estabelecimento || !perfil?.id) return null;
    const { id, nome, telefone, diaMesAniversario, anoNascimento, localizacao } = perfil;
    const mesmaFoto = !!perfil.foto?.url && cliente?.foto?.url === perfil.foto.url;
    const registro: Partial<Cliente> = {
      usuario: id,
      nome: nome?.trim() ?? '',
      foto: mesmaFoto ? cliente!.foto : perfil.foto,
      email: cliente?.email || perfil.email,
      ...{ telefone, diaMesAniversario, anoNascimento, localizacao },
      dataUltimoAcesso: this.bancoDados.dataServidor(),
    };
    const preenchidos = Object.entries(registro).filter(([, valor]) => valor);
    return this.clientes
      .em(estabelecimento)
      .salvar(Object.fromEntries(preenchidos), { silencioso: true });
  }

  /** Copies answers into the client's file, where the establishment bound their questions to fields of it. */
  async atualizarCamposCadastroClienteInformativos(
    id: string | null | undefined,
    respostas: readonly RespostaInformativo[] | null | undefined,
  ): Promise<void> {
    const dadas = (respostas ?? []).filter(({ valor }) => !isNull(valor));
    if (!id || !dadas.length) return;

    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    if (!estabelecimento) return;
    const cliente = await firstValueFrom(this.clientes.em(estabelecimento).obter(id));
    const perguntas = await firstValueFrom(
      this.estabelecimentos.obterInformativosServicos(estabelecimento),
    );
    const campos = dadas.flatMap(({ id: pergunta, valor }) => {
      const campo = perguntas?.find((outra) => outra.id === pergunta)?.campoCliente;
      return campo && cliente?.[campo as keyof Cliente] !== valor ? [[campo, valor]] : [];
    });
    if (!campos.length) return;

    if (!cliente) {
      const perfil = await firstValueFrom(this.permissoes.obterUsuarioLogin());
      await this.cadastrarCliente(estabelecimento, perfil as Cadastro | null);
    }
    await this.clientes.em(estabelecimento).atualizar(id, Object.fromEntries(campos));
  }
}

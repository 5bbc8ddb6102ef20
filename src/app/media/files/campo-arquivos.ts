import { computed, Directive, inject, input, numberAttribute, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { addIcons } from 'ionicons';
import { addOutline, close, createOutline } from 'ionicons/icons';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Anexo, Imagem } from '../../core/files/imagem.model';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { ValueControl } from '../../forms/value-control';
import { Arquivos } from './arquivos';
import { lerBase64 } from './base64';

/** What a file field holds: files just picked, and references of stored ones. */
export type ItemArquivo = Arquivo | Imagem | Anexo;

/**
 * The base of the file fields. A field keeps a list; the form gets the one file alone where only one may be picked.
 * Nothing is stored here: the service that saves the record hands the value on to the upload queue.
 */
@Directive()
export abstract class CampoArquivos extends ValueControl<ItemArquivo[]> {
  protected readonly arquivos = inject(Arquivos);
  protected readonly modais = inject(ModaisService);
  private readonly formulario = inject(FormFormularioDirective, { optional: true });

  readonly numeroMaximoArquivos = input(1, { transform: numberAttribute });

  protected readonly nativo = Capacitor.isNativePlatform();
  protected readonly itens = computed(() => this.valor() ?? []);
  /** While a file is read or turned. */
  protected readonly ocupado = signal(false);
  private readonly escolhidosAqui = new WeakSet<ItemArquivo>();

  override propagarMudanca: (valor: ItemArquivo | ItemArquivo[] | null) => void = () => undefined;

  /** What the browser's file picker offers. */
  protected abstract readonly tiposAceitos: () => string;
  protected abstract readonly textos: {
    adicionar: string;
    adicionarVarios: string;
    alterar: string;
    item: string;
  };

  constructor() {
    super();
    addIcons({ addOutline, close, createOutline });
  }

  /** The add and change buttons. */
  protected abstract adicionar(seletor: HTMLInputElement): void;
  /** A tap on a thumbnail. */
  protected abstract abrir(item: ItemArquivo, evento: Event): void;
  /** The kind of a picked file; throws for one that the field does not take. */
  protected abstract readonly mimeType: (endereco: string) => string;

  /** Throws for a file whose content is not what its kind says. */
  protected async conferir(_arquivo: Blob): Promise<void> {
    // Any content will do.
  }

  /** What stands for a file that is no picture. */
  protected icone(_item: ItemArquivo): string | null {
    return null;
  }

  protected podeEditar(_item: ItemArquivo): boolean {
    return false;
  }

  protected editar(_posicao: number): void {
    // Only pictures can be turned.
  }

  /** From the browser's file picker. The first file of a wrong kind ends it; those before it stay. */
  protected async adicionarEscolhidos(seletor: HTMLInputElement): Promise<void> {
    const escolhidos = [...(seletor.files ?? [])];
    // So that the same file can be chosen again.
    seletor.value = '';
    const lidos: Arquivo[] = [];
    await this.trabalhar(async () => {
      try {
        for (const arquivo of escolhidos) {
          const base64 = await lerBase64(arquivo);
          const novo = { mimeType: this.mimeType(base64), base64, nome: arquivo.name };
          await this.conferir(arquivo);
          lidos.push(this.arquivos.guardarConteudo(novo, arquivo));
        }
      } finally {
        // Together: a form that gives each its own field takes this one away.
        for (const lido of lidos) this.incluir(lido);
      }
    });
  }

  /** In a full field the new file takes the last one's place. */
  protected incluir(novo: Arquivo): void {
    this.escolhidosAqui.add(novo);
    this.anunciarResultado();
    this.mudar([...this.itens().slice(0, this.numeroMaximoArquivos() - 1), novo]);
  }

  protected async remover(posicao: number): Promise<void> {
    const item = this.itens()[posicao];
    if (!(await this.modais.confirmacao('Você tem certeza que deseja descartar esta foto?'))) {
      return;
    }
    this.mudar(this.itens().filter((outro) => outro !== item));
    // What the form has given may come back when the user drops the changes.
    if ('local' in item && item.local && this.escolhidosAqui.has(item)) {
      await this.arquivos.excluirArquivo(item.local);
    }
  }

  /** One piece of work at a time; what went wrong is shown. */
  protected async trabalhar(trabalho: () => Promise<void>): Promise<void> {
    if (this.ocupado()) return;
    this.ocupado.set(true);
    try {
      const emCurso = trabalho();
      void this.formulario?.aguardar(emCurso);
      await emCurso;
    } catch (erro) {
      this.modais.mostrarErro(erro);
    } finally {
      this.ocupado.set(false);
    }
  }

  protected override converter(valor: unknown): ItemArquivo[] {
    if (!valor) return [];
    return Array.isArray(valor) ? valor : [valor as ItemArquivo];
  }

  protected override mudar(itens: ItemArquivo[]): void {
    this.valor.set(itens);
    this.componenteTocado();
    this.propagarMudanca(this.numeroMaximoArquivos() === 1 ? (itens[0] ?? null) : itens);
  }
}

import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, Validators } from '@angular/forms';
import { combineLatest, map, of, startWith, switchMap, timer } from 'rxjs';
import { PacotesService } from '../../finance/pacotes.service';
import { GestaoComandasService } from '../../tabs/gestao-comandas.service';
import { CAMPOS_BUSCA_CLIENTE_PETS } from '../../clients/cliente.rules';
import { ClientesService } from '../../clients/clientes.service';
import { PetshopService } from '../../clients/petshop.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { mudanca } from '../../core/utils/mudanca';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormularioAgendamento } from './formulario-agendamento';

/** Longer than a connection takes: without one, nobody can tell the pets that the device never read. */
const ESPERA_PETS = 1_500;

/** For whom the booking is: somebody with a file or without one, the pet, the package that pays, the tab. */
@Injectable()
export class ClienteAgendamento {
  private readonly clientes = inject(ClientesService);
  private readonly servicoPacotes = inject(PacotesService);
  private readonly permissoes = inject(PermissoesService);
  private readonly form = inject(FormularioAgendamento);
  private readonly campos = this.form.campos;

  readonly cadastrado = toSignal(
    this.campos.cadastrado.valueChanges.pipe(map(() => this.form.valores().cadastrado !== 'nao')),
    { initialValue: true },
  );
  private readonly usuario = toSignal(
    mudanca<string | string[] | null>(this.campos.usuario, true, true),
  );
  /** Of the registered client. */
  readonly id = computed(() => {
    const usuario = this.usuario();
    return this.cadastrado() && typeof usuario === 'string' ? usuario : null;
  });
  private readonly id$ = toObservable(this.id);
  readonly opcoes = toSignal(this.clientes.obterOpcoesCliente());
  readonly buscar = this.clientes.buscaClientes({ campos: CAMPOS_BUSCA_CLIENTE_PETS });

  readonly petshop = toSignal(this.habilitada(Funcionalidades.petshop));
  /** Null until they are known. */
  readonly pets = toSignal(this.obterPets(inject(PetshopService)));

  /** Then a name is typed, as for who has none. */
  readonly petsNaoLidos = toSignal(
    toObservable(
      computed(() => {
        const { usuario, pet } = this.form.inicial() ?? {};
        const guardado = !!pet && usuario === this.id();
        return !!this.petshop() && !!this.id() && !this.pets() && !guardado;
      }),
    ).pipe(
      switchMap((esperando) =>
        esperando
          ? timer(ESPERA_PETS).pipe(
              map(() => true),
              startWith(false),
            )
          : of(false),
      ),
    ),
    { initialValue: false },
  );

  private readonly podeSerParaTerceiro = toSignal(
    this.habilitada(Funcionalidades.agendamentosParaTerceiros),
  );
  private readonly terceiroAberto = signal(false);
  readonly paraTerceiro = computed(() => this.cadastrado() && this.terceiroAberto());
  readonly mostrarLinkTerceiro = computed(
    () => this.podeSerParaTerceiro() && this.cadastrado() && !this.terceiroAberto(),
  );

  readonly pacotes = toSignal(this.obterPacotes());
  readonly pacote = toSignal(
    mudanca<string | null>(this.campos.pacote, true, true).pipe(
      switchMap((id) => this.servicoPacotes.obterOpcaoPacoteCliente(id)),
    ),
  );
  private readonly gestaoComandas = inject(GestaoComandasService);
  readonly comandas = toSignal(
    mudanca<string | null>(this.campos.data, true).pipe(
      switchMap((data) => this.gestaoComandas.obterOpcoesComandasDia(data, this.form.inicial())),
    ),
  );

  /** Null for somebody without a file; none until there is one or the other. */
  private dono?: string | null;
  /** How often another client took the place of one. */
  readonly trocas = signal(0);
  private emOutroDia = false;

  constructor() {
    effect(() => this.soltarDoAnterior());
    effect(() => this.acompanharDia());
    effect(() => this.terceiroAberto.set(!!this.form.inicial()?.extras?.nomePessoa));
    effect(() => this.exigirCampos());
  }

  mostrarTerceiro(mostrar: boolean): void {
    if (!mostrar) this.campos.extras.reset();
    this.terceiroAberto.set(mostrar);
  }

  /**
   * A pet and a package belong to their client: nobody else's booking is paid by it. The client of the stored booking
   * finds them again.
   */
  private soltarDoAnterior(): void {
    const id = this.id();
    // Emptied, the field waits for the next one.
    if (!id && this.cadastrado()) return;
    const anterior = this.dono;
    this.dono = id;
    if (anterior === undefined || anterior === id) return;
    const inicial = this.form.inicial();
    const guardado = id && inicial?.usuario === id ? inicial : null;
    const { pet, pacote, cliente } = this.campos;
    untracked(() => {
      pet.setValue(guardado?.pet ?? null);
      pacote.setValue(guardado?.pacote ?? null);
      // A name that was typed for somebody without a file goes along into the one that is found.
      if (anterior && id) cliente.controls.pet.setValue(guardado?.cliente?.pet ?? null);
    });
    this.trocas.update((vezes) => vezes + 1);
  }

  /** A tab is of one day: a booking that moves to another leaves it, and finds it again when it comes back. */
  private acompanharDia(): void {
    const comandas = this.comandas();
    const inicial = this.form.inicial();
    if (!comandas || !inicial) return;
    const { comanda, data } = this.campos;
    const voltou = this.emOutroDia && data.value === inicial.data;
    this.emOutroDia = data.value !== inicial.data;
    untracked(() => {
      if (voltou) comanda.setValue(inicial.comanda ?? null);
      // Where the day has tabs, the field itself drops one of another day.
      else if (this.emOutroDia && !comandas.length) comanda.reset();
    });
  }

  private exigirCampos(): void {
    const { usuario, cliente, pet, extras } = this.campos;
    const { nome, telefone, pet: nomePet } = cliente.controls;
    const umCliente = !this.form.receita();
    const cadastrado = umCliente && this.cadastrado();
    const avulso = umCliente && !this.cadastrado();
    const comPet = umCliente && !!this.petshop();
    const semPets = this.pets()?.length === 0 || this.petsNaoLidos();

    const regras: [AbstractControl, boolean][] = [
      [usuario, cadastrado],
      [nome, avulso],
      [telefone, avulso && comPet],
      [pet, cadastrado && comPet && !semPets],
      [nomePet, comPet && (avulso || semPets)],
      [extras.controls.nomePessoa, this.paraTerceiro()],
    ];
    untracked(() => {
      for (const [campo, obrigatorio] of regras) {
        campo.setValidators(obrigatorio ? Validators.required : null);
        campo.updateValueAndValidity({ emitEvent: false });
      }
    });
  }

  /** Those of the client, and the one that the booking is for already: somebody else may look after it by now. */
  private obterPets(petshop: PetshopService) {
    return combineLatest([this.habilitada(Funcionalidades.petshop), this.id$]).pipe(
      switchMap(([habilitada, cliente]) => {
        if (!habilitada || !cliente) return of(null);
        const { usuario, pet } = this.form.inicial() ?? {};
        return combineLatest([
          petshop.obterOpcoesPets(cliente),
          usuario === cliente && pet ? petshop.obterOpcaoPet(pet) : of(null),
        ]).pipe(
          map(([pets, usado]) => comUsado(pets, usado)),
          // Those of the client before are gone at once: an only one would be chosen by itself.
          startWith(null),
        );
      }),
    );
  }

  /** Those with something left, and the one that the booking already uses. */
  private obterPacotes() {
    const { financeiroPacotesCliente } = Funcionalidades;
    return combineLatest([this.habilitada(financeiroPacotesCliente), this.id$]).pipe(
      switchMap(([habilitada, cliente]) => {
        if (!habilitada || !cliente) return of([]);
        const { usuario, pacote } = this.form.inicial() ?? {};
        return combineLatest([
          this.servicoPacotes.obterOpcoesPacotesCliente(cliente, true),
          this.servicoPacotes.obterOpcaoPacoteCliente(usuario === cliente ? pacote : null),
        ]).pipe(
          map(([pacotes, usado]) => comUsado(pacotes, usado)),
          startWith([]),
        );
      }),
    );
  }

  private habilitada(funcionalidade: Funcionalidades) {
    return this.permissoes.funcionalidadeHabilitada(funcionalidade);
  }
}

const comUsado = (opcoes: Opcao[], usado: Opcao | null): Opcao[] =>
  usado && !opcoes.some(({ valor }) => valor === usado.valor) ? [...opcoes, usado] : opcoes;

/*
 * Lists the screens kept by the platform's administrators, such as categories, cities and the
 * pages of its site, together with the payment data of one establishment. Most documents lie
 * outside any establishment, so every documento here is absolute. The check grants one right for
 * the whole list, taken from its first entry. The constants below are shared pieces of the larger
 * records.
 */
import type { Tela } from './tela';

/** What the platform's administrators keep, and how an establishment pays the platform. */
const LOJA = 'lojapagadora';
/**
 * Only the paying establishment has to exist beforehand. It lists no administrator, as the person
 * who signs in gets the right for the whole platform.
 */
export const DA_PLATAFORMA = {
  [`/estabelecimentos/${LOJA}`]: { id: LOJA, nome: 'Loja Pagadora', admin: { ativo: true } },
};

/**
 * Builds the path from the owning document: imagem(PAGINA, 'area') gives
 * "/site/tarvo/categorias/estudios/area.png". The url is the same icon for all of them.
 */
const imagem = (doc: string, nome: string) => ({
  id: nome,
  doc,
  caminho: `${doc}/${nome}.png`,
  url: '/icone.svg',
});
/**
 * Stands in several lists of the site's records, so a change here changes the stored and the
 * expected side alike.
 */
const ITENS = [{ icone: 'estrela', titulo: 'Simples', descricao: 'Desde o primeiro dia' }];
const AREA = { titulo: 'Um título', descricao: 'Uma descrição' };
/**
 * Both the document that is edited and the owner of its images, so the two cannot drift apart.
 */
const PAGINA = '/site/tarvo/categorias/estudios';
/**
 * An area with a picture, used for app as well as parceiro.
 */
const AREA_PAGINA = { ...AREA, imagem: imagem(PAGINA, 'area') };

/**
 * The first entry must keep plataforma: without it the check would look for an establishment in
 * "/admin/categorias/testada", find no /e/ and fail before opening a screen. The flag is not read
 * from the later entries, which is why they can do without it. The payment record names a person
 * and a city that are not on offer, and its description has a line break; the screen has to leave
 * all of them as they were while only sobrenome changes.
 */
export const PLATAFORMA: Tela[] = [
  {
    caminho: '/admin/categorias/testada',
    documento: '/categorias/testada',
    registro: {
      nome: 'Categoria testada',
      palavrasChaves: 'teste, prova',
      cor: { clara: '#dbeafe', escura: '#1e40af' },
      outro: [1],
    },
    campo: 'Nome',
    texto: 'Categoria Provada',
    grava: { nome: 'Categoria Provada' },
    plataforma: true,
  },
  {
    caminho: '/admin/cidades/testada',
    documento: '/cidades/testada',
    registro: {
      nome: 'Cidade testada',
      localizacao: { latitude: -10.5, longitude: -60.25 },
      outro: [1],
    },
    campo: 'Nome',
    texto: 'Cidade Provada',
    grava: { nome: 'Cidade Provada' },
  },
  {
    caminho: '/admin/site/configuracoes',
    documento: '/site/tarvo/configuracoes/geral',
    registro: {
      whatsapp: '+5551999000199',
      email: 'a@b.example',
      cidade: 'Gramado',
      links: {
        facebook: 'https://f.example',
        instagram: 'https://i.example',
        web: 'https://w.example',
        googleplay: 'https://g.example',
        appstore: 'https://a.example',
      },
      vantagens: ITENS,
      areas: {
        funcionalidades: { ...AREA, itens: ITENS },
        categorias: AREA,
        parceiros: AREA,
        maisVantagens: { ...AREA, itens: ITENS },
      },
    },
    campo: 'Cidade',
    texto: 'Canela',
    grava: { cidade: 'Canela' },
  },
  {
    caminho: '/admin/site/categorias/estudios',
    documento: PAGINA,
    registro: {
      nome: 'Estúdios',
      imagem: imagem(PAGINA, 'imagem'),
      cor: '#123456',
      areas: {
        cabecalho: { titulo: 'Um título', imagem: imagem(PAGINA, 'cabecalho') },
        app: AREA_PAGINA,
        parceiro: AREA_PAGINA,
        funcionalidades: { ...AREA, itens: ITENS },
      },
      outro: [1],
    },
    campo: 'Nome',
    texto: 'Estúdios De Foto',
    grava: { nome: 'Estúdios De Foto' },
  },
  {
    caminho: '/admin/site/depoimentos/testado',
    documento: '/site/tarvo/depoimentos/testado',
    registro: {
      dataCadastro: '2026-05-04T12:00:00.000Z',
      foto: imagem('/site/tarvo/depoimentos/testado', 'foto'),
      nome: 'Bia',
      empresa: 'Loja da Bia',
      mensagem: 'Muito bom',
      estrelas: 4,
      outro: [1],
    },
    campo: 'Empresa',
    texto: 'Ateliê Da Bia',
    grava: { empresa: 'Ateliê Da Bia' },
  },
  {
    caminho: `/admin/e/${LOJA}/pagamento`,
    documento: `/estabelecimentos/${LOJA}/config/pagamento`,
    registro: {
      // Neither of them is offered any more.
      usuario: 'extinto',
      cidade: 'Cidade extinta',
      nome: 'Bia',
      sobrenome: 'Reis',
      email: 'bia@b.example',
      tipoDocumento: 'CPF',
      numeroDocumento: '529.982.247/25',
      rua: 'Rua A',
      numero: '10',
      complemento: null,
      bairro: null,
      cep: '90000-000',
      dataImplantacao: '2026-01-15',
      valorMensal: 89.9,
      boleto: {
        diaVencimento: 5,
        exibirMensagemCobranca: false,
        descricao: 'Mensalidade\nde maio',
        valor: 89.9,
        url: 'https://b.example/1',
        codigoBarras: '123',
        vencimento: '2026-05-05',
        telefone: '+5551999000199',
      },
    },
    campo: 'Sobrenome',
    texto: 'Reis Lima',
    grava: { sobrenome: 'Reis Lima' },
  },
];

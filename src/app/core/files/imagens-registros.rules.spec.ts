/*
 * Checks that a document's path decides its kind, and that the kind decides in which fields a
 * file's reference is looked for.
 */
import {
  AnexosRegistros,
  atualizarUrlRegistros,
  docPossuiCamposImagem,
  obterImagensRegistro,
} from './imagens-registros.rules';

it('knows the field that gets the address of a stored file', () => {
  const url = 'https://arquivos/1';
  // Each row holds the kind, the path, the record and the expected update, null where no field
  // holds the file. The proof with id "9" still gets the address of file "1", because payments are
  // matched without comparing ids.
  const casos: [string, string, object, object | null][] = [
    ['Agenda', '/estabelecimentos/e/agenda/a', { foto: { id: '1' } }, { 'foto.url': url }],
    ['Estabelecimento', '/estabelecimentos/e', { logomarca: { id: '2' } }, null],
    [
      'CardapioItem',
      '/estabelecimentos/e/restaurante/cardapio/itens/i',
      { foto: { id: '2' }, imagens: { a: { id: '1' } } },
      { 'imagens.a.url': url },
    ],
    [
      'Sobre',
      '/estabelecimentos/e/sobre/principal',
      { conteudo: { b: { tipo: 'imagem', imagem: { id: '1' } }, c: { tipo: 'texto' } } },
      { 'conteudo.b.imagem.url': url },
    ],
    [
      'Agendamentos',
      '/estabelecimentos/e/agendamentos/a',
      { pgto: { comprovante: { arquivo: { id: '9' } } } },
      { 'pgto.comprovante.arquivo.url': url },
    ],
    ['Agendamentos', '/estabelecimentos/e/agendamentos/a', { pgto: null }, null],
  ];
  for (const [tipo, doc, registro, campos] of casos) {
    expect(docPossuiCamposImagem(doc)).toBe(tipo);
    expect(atualizarUrlRegistros({ doc, id: '1', url }, { ...registro })).toEqual(campos);
  }
  expect(docPossuiCamposImagem('/estabelecimentos/e/outros/a')).toBeNull();
  // The path has a kind of its own, yet its icon is not listed as a picture of this record.
  const recibo = '/estabelecimentos/e/config/reciboPagamentoClientes';
  expect(obterImagensRegistro(recibo, { icone: { id: '1' } })).toEqual([]);
  // Attachments are looked up by a path pattern apart from the kinds of pictures.
  const regra = '/notificacoes/info/configuracoes/r';
  expect(AnexosRegistros.obterAnexosRegistro(regra, { anexo: { id: '1' } })).toHaveLength(1);
});

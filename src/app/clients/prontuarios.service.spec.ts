import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { ImagensService } from '../core/files/imagens.service';
import { ClientesService } from './clientes.service';
import { ProntuariosService } from './prontuarios.service';

it('keeps clinical pictures in the bucket of the establishment, and writes nothing without them', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e': {
      id: 'e',
      bucketAmazonS3: 'fotos',
      funcionalidades: ['Integração - Amazon S3'],
    },
    '/estabelecimentos/e/prontuariosAtendimento/a': { id: 'a', antigo: true },
  });
  const diego = await entrar({ estabelecimentos: { e: { administrador: true } } });
  const enviar = vi
    .spyOn(TestBed.inject(ImagensService), 'salvarImagem')
    .mockImplementation(async (doc) => ({ id: 'i', doc, caminho: 'i.jpeg' }));
  const nova = { mimeType: 'image/jpeg', base64: 'x' };
  const ler = (caminho: string) => banco.obterDocServer(`/estabelecimentos/e/${caminho}`);

  const prontuarios = TestBed.inject(ProntuariosService);
  await prontuarios.salvarProntuario({ id: 'a', descricao: 'Texto', imagens: [nova, nova] });
  const prontuario = await ler('prontuariosAtendimento/a');
  expect(prontuario).toMatchObject({
    descricao: 'Texto',
    usuario: diego.id,
    data: expect.anything(),
    imagens: { 0: { id: 'i' }, 1: { id: 'i' } },
  });
  expect(prontuario).not.toHaveProperty('antigo');
  expect(enviar).toHaveBeenCalledWith(
    '/estabelecimentos/e/prontuariosAtendimento/a',
    expect.objectContaining({ extras: { bucketAmazonS3: 'fotos' } }),
  );

  const clientes = TestBed.inject(ClientesService);
  const avaliacao = { id: 'b', diagnostico: 'Bom', imagens: [] };
  await clientes.salvarAvaliacaoCliente('ana', avaliacao);
  expect(await ler('clientes/ana/avaliacoes/b')).toMatchObject({ imagens: null });
  enviar.mockRejectedValue(new Error('Sem espaço'));
  await expect(
    clientes.salvarAvaliacaoCliente('ana', { ...avaliacao, diagnostico: 'Mau', imagens: [nova] }),
  ).rejects.toThrow('Sem espaço');
  expect(await ler('clientes/ana/avaliacoes/b')).toMatchObject({ diagnostico: 'Bom' });
});

/*
 * Works on the element through the DOM alone, with no Angular around it, so its definition must be
 * loaded beforehand. Drawings are told apart by the path data in the shadow root, and colours by
 * the classes on the element. Registered icons can be checked right after a change, while files
 * need polling because they arrive through a promise.
 */
import { addIcons } from 'ionicons';
import { add, close } from 'ionicons/icons';

type Icone = HTMLElement & { icon?: string | null; name?: string | null; color?: string | null };

const criar = (campos: Partial<Icone> = {}) => {
  // The fields are set before the element is attached, so the first drawing comes from connecting
  // it and not from the setters.
  const icone = Object.assign(document.createElement('ion-icon') as Icone, campos);
  document.body.append(icone);
  return icone;
};
const tracos = (icone: Icone) =>
  [...icone.shadowRoot!.querySelectorAll('path')].map((path) => path.getAttribute('d'));

it('draws an icon at once, by its name or as its drawing, and changes it', () => {
  addIcons({ add, close });
  const icone = criar({ name: 'add' });
  const [mais] = tracos(icone);
  expect(mais).toBeTruthy();
  // The drawing itself is given here, not a name; it replaces the earlier one, so one path
  // remains.
  icone.icon = close;
  expect(tracos(icone)).not.toContain(mais);
  expect(tracos(icone)).toHaveLength(1);
  icone.name = undefined;
  expect(tracos(icone)).toEqual([]);
});

it('keeps its colour beside a class of its template, and knows an icon that is registered before it is shown', () => {
  const icone = document.createElement('ion-icon') as Icone;
  icone.color = 'success';
  icone.name = 'tardio';
  // This wipes the colour classes set two lines above; connecting the element adds them again,
  // after `pronto`.
  icone.className = 'pronto';
  addIcons({ tardio: add });
  document.body.append(icone);
  expect([...icone.classList]).toEqual(['pronto', 'ion-color', 'ion-color-success']);
  expect(tracos(icone)).toHaveLength(1);

  // A change while detached empties the shadow root, otherwise the old drawing would still be
  // there on return.
  icone.remove();
  icone.name = null;
  document.body.append(icone);
  expect(tracos(icone)).toEqual([]);
});

it('shows files of this app, the last one asked for, and nothing from elsewhere', async () => {
  const aviso = vi.spyOn(console, 'warn').mockReturnValue();
  const resposta = (d: string) => new Response(`<svg><path d="${d}" /></svg>`);
  const buscar = vi.spyOn(window, 'fetch');
  let responder!: (resposta: Response) => void;
  // The first file stays pending until `responder` is called, so the second one, asked for later,
  // arrives first.
  buscar.mockReturnValueOnce(new Promise((resolve) => (responder = resolve)));
  const icone = criar({ icon: 'assets/entrega.svg' });
  buscar.mockResolvedValueOnce(resposta('M1'));
  icone.icon = 'assets/confirmado.svg';
  await expect.poll(() => tracos(icone)).toEqual(['M1']);
  // The late answer no longer matches what `icone` asks for and is dropped there, but it still
  // serves `outro`, which shares the same read.
  responder(resposta('M2'));
  const outro = criar({ icon: 'assets/entrega.svg' });
  await expect.poll(() => tracos(outro)).toEqual(['M2']);
  expect(tracos(icone)).toEqual(['M1']);

  buscar.mockClear();
  criar({ icon: 'https://example.com/a.svg' });
  expect(buscar).not.toHaveBeenCalled();
  expect(aviso).toHaveBeenCalled();
});

it('takes one colour of the app at a time, and leaves other classes alone', () => {
  const icone = criar({ color: 'danger' });
  icone.classList.add('atual');
  icone.color = 'success';
  expect([...icone.classList].sort()).toEqual(['atual', 'ion-color', 'ion-color-success']);
  icone.color = null;
  expect([...icone.classList]).toEqual(['atual']);
});

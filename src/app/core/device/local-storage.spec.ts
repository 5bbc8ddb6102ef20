/*
 * Checks that stored values outlive the instance that wrote them, that a failed opening can be
 * repeated, and that refused storage falls back to memory.
 */
import { LocalStorage } from './local-storage';

describe('LocalStorage', () => {
  afterEach(async () => {
    // Must come before clear(): with localStorage still throwing, clear() would empty a new memory
    // store and leave the database filled.
    vi.restoreAllMocks();
    await new LocalStorage().clear();
  });

  it('keeps structured values for the next start', async () => {
    const storage = new LocalStorage();
    const valor = { itens: [1, 'a', null], data: new Date(0), arquivo: new Blob(['x']) };
    await Promise.all([storage.set('a', valor), storage.set('b', 0)]);

    const outro = new LocalStorage();
    expect(await outro.get('a')).toEqual(valor);
    expect(await outro.get('b')).toBe(0);
    expect(await outro.get('c')).toBeNull();
    await outro.remove('a');
    expect(await storage.get('a')).toBeNull();
  });

  it('opens once for all who wait, and again after a failure', async () => {
    const abrir = vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
      throw new Error('sem acesso');
    });
    const storage = new LocalStorage();
    const juntos = await Promise.allSettled([storage.get('a'), storage.get('b')]);
    expect(juntos.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    expect(await storage.get('a')).toBeNull();
    // Two, not three: both waiting reads shared the failed opening, and the later read made the
    // second.
    expect(abrir).toHaveBeenCalledTimes(2);
  });

  it('keeps values for as long as the page is open where the browser refuses to keep any', async () => {
    vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
      throw new DOMException('Access is denied', 'SecurityError');
    });
    const storage = new LocalStorage();
    await storage.set('a', 1);
    expect(await storage.get('a')).toBe(1);
    // Each instance opens a map of its own in memory, so another instance finds nothing.
    expect(await new LocalStorage().get('a')).toBeNull();
  });

  it('passes on that a value cannot be kept', async () => {
    // IndexedDB cannot clone a function, so put throws and set rejects.
    await expect(new LocalStorage().set('a', () => 0)).rejects.toThrow();
  });
});

/**
 * Cuts the line to the server behind a network that seems to be there: nothing that is sent from now on gets an answer.
 * Gives what repairs it.
 */
export function cortarLinha(): () => void {
  const fetch = vi.spyOn(window, 'fetch').mockReturnValue(new Promise(() => undefined));
  const xhr = vi.spyOn(XMLHttpRequest.prototype, 'send').mockReturnValue();
  return () => {
    fetch.mockRestore();
    xhr.mockRestore();
  };
}

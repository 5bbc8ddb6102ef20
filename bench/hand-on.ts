/** Hands on to everybody who listens (GET) what somebody tells (POST), and does nothing else. */
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

const listening: ServerResponse[] = [];
const server = createServer((request, answer) => {
  if (request.method === 'GET') {
    answer.flushHeaders();
    listening.push(answer);
    return;
  }
  request.setEncoding('utf8').on('data', (text: string) => {
    for (const one of listening) one.write(text);
  });
  request.on('end', () => answer.end());
});
server.listen(0, '127.0.0.1', () => {
  process.send!(`http://127.0.0.1:${(server.address() as AddressInfo).port}`);
});
process.on('disconnect', () => process.exit());

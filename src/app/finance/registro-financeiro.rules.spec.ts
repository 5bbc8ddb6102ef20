import { dataExata } from './registro-financeiro.rules';

it('tells a typed date from that of any other payment', () => {
  const abertura = new Date('2027-01-15T12:00:07.123Z');
  expect(dataExata(new Date('2027-01-10T09:30:00Z'), abertura)).toEqual(
    new Date('2027-01-10T09:30:07.123Z'),
  );
  expect(dataExata(abertura, new Date())).toBe(abertura);
});

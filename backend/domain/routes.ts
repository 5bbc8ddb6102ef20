/*
 * Gathers the routes of the domains into the one list that the REST API is built from, and answers
 * the clock route itself.
 */
import type { Route } from '../wire/rest';
import { routes as comingBookings } from './coming-bookings';
import { ErroNegocio } from './call';
import { routes as cards } from './cards';
import { routes as clinicalRecords } from './clinical-records';
import { routes as finance } from './finance/routes';
import { routes as loyalty } from './loyalty';
import { routes as notifications } from './client-notifications/report';
import { routes as platform } from './platform/routes';
import { routes as reports } from './reports/routes';
import { routes as orders } from './restaurant/order-queries';
import { routes as printConfig } from './restaurant/print-config';

/** The REST API, domain by domain. */
export const routes: Route[] = [
  {
    // The app works out how far the device's clock is off.
    method: 'POST',
    path: '/horario',
    open: true,
    answer({ body }) {
      // Without a number the difference below could be NaN, which JSON turns into null.
      if (typeof body['time'] !== 'number') throw new ErroNegocio('Informe o horário do aparelho!');
      // Read once, so that both fields agree. The difference is server minus device in
      // milliseconds: a device that is a minute behind gets about 60000, plus the time the request
      // was on its way.
      const time = Date.now();
      return { time, diff: time - body['time'] };
    },
  },
  ...comingBookings,
  ...cards,
  ...clinicalRecords,
  ...reports,
  ...finance,
  ...loyalty,
  ...notifications,
  ...orders,
  ...platform,
  ...printConfig,
];

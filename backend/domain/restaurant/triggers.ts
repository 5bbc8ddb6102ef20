/*
 * Joins the trigger lists of the restaurant into one, from the menu tree to the guests.
 */
import { triggers as guests } from './conclude';
import { triggers as menuTree } from './menu-tree';
import { triggers as orderDates } from './order-dates';
import { triggers as orderFields } from './order-fields';
import { triggers as places } from './places';

export const triggers = [...menuTree, ...places, ...orderDates, ...orderFields, ...guests];

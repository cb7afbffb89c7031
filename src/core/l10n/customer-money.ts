import { text } from './text.ts';

/** What a customer owes the shop, and what the shop owes them. */
export const owes = text('Doit', 'Owes', 'عليه');
export const credit = text('Avoir', 'Credit', 'رصيد دائن');

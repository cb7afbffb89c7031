/*
 * Holds the paths of the printer settings, one built from an id.
 */
import { url } from '#core/api/url.ts';

export const newPrinterPath = '/settings/printers/new';
export const documentPrintersPath = '/settings/printers/documents';
export const printerPath = (id: string) => url`/settings/printers/${id}`;

import { url } from '#core/api/url.ts';

export const activeCasesPath = '/cases';
export const closedCasesPath = '/history';
export const newCasePath = '/cases/new';
export const casePath = (id: string) => url`/cases/${id}`;
export const newCaseOfPath = (customerId: string) => url`/cases/new?customer=${customerId}`;
export const receivedCasePath = (id: string) => url`/cases/new/success/${id}`;

/** The scanner with the cursor in its search field. `scan` differs each time, so that opening it again works, too. */
export const searchPath = (scan: string) => url`/scan?focus=1&scan=${scan}`;
export const lookUpPath = (text: string, scan: string) => url`/scan?q=${text}&scan=${scan}`;

import { type ImportType, importFields } from '#core/codes/imports.ts';
import { type Member, may } from '../accounts/member.ts';
import { customersImport } from './types/customers.ts';
import type { ImportKind } from './types/import-kind.ts';
import { laborPricesImport } from './types/labor-prices.ts';
import { openCasesImport } from './types/open-cases.ts';
import { partsImport } from './types/parts.ts';
import { suppliersImport } from './types/suppliers.ts';

const kinds: { readonly [Type in ImportType]: ImportKind<Type> } = {
  customers: customersImport,
  parts: partsImport,
  open_cases: openCasesImport,
  suppliers: suppliersImport,
  labor_prices: laborPricesImport,
};

export function kindOf(type: ImportType): ImportKind {
  return kinds[type] as unknown as ImportKind;
}

/** The fields that a member may import. Prices paid for parts are left out for members who may not see them. */
export function fieldsFor(type: ImportType, member: Member): readonly string[] {
  const fields: readonly string[] = importFields[type].all;
  return may(member, 'parts.view_buy_price') ? fields : fields.filter((field) => field !== 'buy_price');
}

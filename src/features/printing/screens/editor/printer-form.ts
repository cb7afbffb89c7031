import type { PrinterConnection, PrinterLanguage, PrinterRole } from '#core/codes/printing.ts';
import { missing } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { type PrinterProfile, usualPrinter } from '#printing/printers/printer-profile.ts';

/** The fields of a printer. Values that do not apply to its current use are kept, in case the user changes back. */
export interface PrinterForm
  extends Pick<
    PrinterProfile,
    | 'name'
    | 'address'
    | 'role'
    | 'connection'
    | 'language'
    | 'paperWidthMm'
    | 'dpi'
    | 'mode'
    | 'hasCutter'
    | 'openCashDrawer'
    | 'copies'
    | 'isDefault'
  > {
  readonly labelSize: DocumentSize;
}

const languagesByRole: Readonly<Record<PrinterRole, readonly PrinterLanguage[]>> = {
  receipt: ['escpos', 'pdf'],
  label: ['zpl', 'tspl', 'escpos', 'brotherRaster', 'pdf'],
  a4: ['pdf'],
};

/** The languages for this use. The system's dialog always uses PDF. */
export function languagesFor(role: PrinterRole): PrinterLanguage[] {
  return languagesByRole[role].filter((language) => language !== 'pdf');
}

const everyConnection: readonly PrinterConnection[] = ['bluetooth', 'network', 'usb', 'windowsSpooler'];

/** The connections for this use on this device. The current one is always included. */
export function connectionsFor(
  role: PrinterRole,
  offered: readonly string[],
  current?: PrinterConnection,
): PrinterConnection[] {
  if (role === 'a4') return ['systemDialog'];
  const own = everyConnection.filter((one) => offered.includes(one) || one === current);
  return [...own, 'systemDialog'];
}

/** The fields at first. A new printer is one for receipts, with the paper that was chosen in the set-up. */
export function printerForm(
  printer: PrinterProfile | undefined,
  offered: readonly string[],
  receiptSize: DocumentSize = '80mm',
): PrinterForm {
  const connection = offered.includes('network') ? 'network' : connectionsFor('receipt', offered)[0]!;
  const fresh = { name: '', address: '', role: 'receipt', connection, language: 'escpos' } as const;
  const roll = receiptSize === '58mm' ? { paperWidthMm: 58 } : {};
  const { labelSize = '50x25', ...facts } = printer ?? { ...usualPrinter, ...roll, ...fresh };
  const { name, address, role, language, paperWidthMm, dpi } = facts;
  const { mode, hasCutter, openCashDrawer, copies, isDefault } = facts;
  return fitted({
    name,
    address,
    role,
    connection: facts.connection,
    language,
    paperWidthMm,
    labelSize,
    dpi,
    mode,
    hasCutter,
    openCashDrawer,
    copies,
    isDefault,
  });
}

/** Changes the use. Connection and language only change if they do not fit the new use. */
export function withUse(form: PrinterForm, role: PrinterRole, offered: readonly string[]): PrinterForm {
  const connections = connectionsFor(role, offered);
  const stays = connections.includes(form.connection);
  return fitted({ ...form, role, connection: stays ? form.connection : connections[0]! });
}

export function withConnection(form: PrinterForm, connection: PrinterConnection): PrinterForm {
  return fitted({ ...form, connection });
}

function fitted(form: PrinterForm): PrinterForm {
  const languages = languagesFor(form.role);
  if (form.connection === 'systemDialog') return { ...form, language: 'pdf' };
  return languages.includes(form.language) ? form : { ...form, language: languages[0] ?? 'pdf' };
}

export function checkPrinter({ name, address, connection }: PrinterForm): Problems<PrinterForm> {
  return {
    name: missing(name),
    address: connection === 'systemDialog' ? undefined : missing(address),
  };
}

/** The printer to store. Settings without a field keep their value. */
export function printerOf(form: PrinterForm, former: PrinterProfile | undefined, id: string): PrinterProfile {
  return {
    ...usualPrinter,
    ...former,
    ...form,
    id: former?.id ?? id,
    name: form.name.trim(),
    address: form.connection === 'systemDialog' ? '' : form.address.trim(),
    labelSize: form.role === 'label' ? form.labelSize : undefined,
    capabilityProfile: usualPrinter.capabilityProfile,
  };
}

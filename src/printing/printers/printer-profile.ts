import {
  type PrinterConnection,
  type PrinterLanguage,
  type PrinterRole,
  type PrintMode,
  printerConnections,
  printerLanguages,
  printerRoles,
  printModes,
} from '#core/codes/printing.ts';
import type { Codes } from '#core/data/codes.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, optional, required } from '#core/data/json-fields.ts';
import {
  type DocumentLayout,
  type DocumentSize,
  isDocumentSize,
  paperSizes,
} from '#documents/paper-sizes.ts';
import type { TicketPaper } from '../ticket/ticket-sheet.ts';

/** A printer of this device with its settings. */
export interface PrinterProfile {
  readonly id: string;
  readonly name: string;
  readonly role: PrinterRole;
  readonly connection: PrinterConnection;
  /** An address such as `192.168.1.50:9100`, or a Bluetooth address. Empty for the system's print dialog. */
  readonly address: string;
  readonly language: PrinterLanguage;
  readonly paperWidthMm: number;
  readonly labelSize: DocumentSize | undefined;
  readonly dpi: number;
  readonly capabilityProfile: string;
  readonly mode: PrintMode;
  readonly hasCutter: boolean;
  readonly openCashDrawer: boolean;
  /** How many copies of each ticket are printed by default. */
  readonly copies: number;
  readonly feedLinesBeforeCut: number;
  /** An older setting: prints after each intake. It only counts until printers are chosen for documents. */
  readonly autoPrintOnIntake: boolean;
  /** The printer for all documents of its role without a chosen printer. */
  readonly isDefault: boolean;
}

/** The settings that a new printer gets without being asked. */
export const usualPrinter = {
  paperWidthMm: 80,
  labelSize: undefined,
  dpi: 203,
  capabilityProfile: 'default',
  mode: 'raster',
  hasCutter: true,
  openCashDrawer: false,
  copies: 1,
  feedLinesBeforeCut: 4,
  autoPrintOnIntake: false,
  isDefault: false,
} as const satisfies Partial<PrinterProfile>;

/** Reads a stored printer. Throws if a field is missing or invalid. */
export function readPrinter(stored: unknown): PrinterProfile {
  const json = asObject(stored);
  const labelSize = optional(json, 'label_size', 'text');
  return {
    id: required(json, 'id', 'text'),
    name: required(json, 'name', 'text'),
    role: codeIn(json, 'role', printerRoles),
    connection: codeIn(json, 'connection', printerConnections),
    address: required(json, 'address', 'text'),
    language: codeIn(json, 'language', printerLanguages),
    paperWidthMm: wholeNumber(json, 'paper_width_mm') ?? usualPrinter.paperWidthMm,
    labelSize: isDocumentSize(labelSize) ? labelSize : undefined,
    dpi: wholeNumber(json, 'dpi') ?? usualPrinter.dpi,
    capabilityProfile: optional(json, 'capability_profile', 'text') ?? usualPrinter.capabilityProfile,
    mode: json.mode === undefined ? usualPrinter.mode : codeIn(json, 'mode', printModes),
    hasCutter: optional(json, 'has_cutter', 'flag') ?? usualPrinter.hasCutter,
    openCashDrawer: optional(json, 'open_cash_drawer', 'flag') ?? usualPrinter.openCashDrawer,
    copies: wholeNumber(json, 'copies') ?? usualPrinter.copies,
    feedLinesBeforeCut: wholeNumber(json, 'feed_lines_before_cut') ?? usualPrinter.feedLinesBeforeCut,
    autoPrintOnIntake: optional(json, 'auto_print_on_intake', 'flag') ?? usualPrinter.autoPrintOnIntake,
    isDefault: optional(json, 'is_default', 'flag') ?? usualPrinter.isDefault,
  };
}

export function printerJson(printer: PrinterProfile): JsonObject {
  return {
    id: printer.id,
    name: printer.name,
    role: printer.role,
    connection: printer.connection,
    address: printer.address,
    language: printer.language,
    paper_width_mm: printer.paperWidthMm,
    label_size: printer.labelSize ?? null,
    dpi: printer.dpi,
    capability_profile: printer.capabilityProfile,
    mode: printer.mode,
    has_cutter: printer.hasCutter,
    open_cash_drawer: printer.openCashDrawer,
    copies: printer.copies,
    feed_lines_before_cut: printer.feedLinesBeforeCut,
    auto_print_on_intake: printer.autoPrintOnIntake,
    is_default: printer.isDefault,
  };
}

function codeIn<Code extends string>(json: JsonObject, field: string, codes: Codes<Code>): Code {
  const value = json[field];
  if (!codes.has(value)) throw new InvalidAnswerError(`${field}: unknown code`);
  return value;
}

function wholeNumber(json: JsonObject, field: string): number | undefined {
  const value = optional(json, field, 'number');
  if (value !== undefined && !Number.isInteger(value))
    throw new InvalidAnswerError(`${field}: no whole number`);
  return value;
}

const rolesByLayout = { thermal: 'receipt', page: 'a4', label: 'label' } as const;

/** The role of a printer for rolls, sheets or labels. */
export function roleFor(layout: DocumentLayout): PrinterRole {
  return rolesByLayout[layout];
}

/** Whether a printer can print one of these sizes. */
export function takesAny({ role }: PrinterProfile, sizes: readonly DocumentSize[]): boolean {
  return sizes.some((size) => roleFor(paperSizes[size].layout) === role);
}

/** The resolution of a printer. Label printers with this language all have 300 dots, and their form does not ask. */
export function dotsPerInch({ language, dpi }: PrinterProfile): number {
  return language === 'brotherRaster' ? 300 : dpi;
}

export function rollIn({ paperWidthMm }: PrinterProfile): TicketPaper {
  return paperWidthMm > 58 ? '80mm' : '58mm';
}

/** The size of the paper or labels in the printer, if it is known. */
export function naturalSize(printer: PrinterProfile): DocumentSize | undefined {
  if (printer.role === 'receipt') return rollIn(printer);
  return printer.role === 'label' ? printer.labelSize : undefined;
}

/** Whether documents are printed as PDF through the system's print dialog. */
export function usesSystemDialog({ connection, language }: PrinterProfile): boolean {
  return connection === 'systemDialog' || language === 'pdf' || language === 'brotherRaster';
}

/** Endless rolls, sheets and labels. */
export type DocumentLayout = 'thermal' | 'page' | 'label';

/** In millimetres. */
interface Paper {
  readonly layout: DocumentLayout;
  readonly width: number;
  /** Missing for rolls, which are endless. */
  readonly height?: number;
}

export type DocumentSize =
  '80mm' | '58mm' | 'a4' | 'a5' | 'a6' | '50x25' | '40x30' | '40x20' | 'custom' | '62x38';

/** The sizes by the codes that settings, printers and the server use. */
export const paperSizes: Readonly<Record<DocumentSize, Paper>> = {
  '80mm': { layout: 'thermal', width: 80 },
  '58mm': { layout: 'thermal', width: 58 },
  a4: { layout: 'page', width: 210, height: 297 },
  a5: { layout: 'page', width: 148, height: 210 },
  a6: { layout: 'page', width: 105, height: 148 },
  '50x25': { layout: 'label', width: 50, height: 25 },
  '40x30': { layout: 'label', width: 40, height: 30 },
  '40x20': { layout: 'label', width: 40, height: 20 },
  /** The shop's settings contain the real size. This is the default. */
  custom: { layout: 'label', width: 50, height: 25 },
  '62x38': { layout: 'label', width: 62, height: 38 },
};

export function isDocumentSize(code: unknown): code is DocumentSize {
  return typeof code === 'string' && Object.hasOwn(paperSizes, code);
}

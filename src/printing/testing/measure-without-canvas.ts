import type { Measure } from '../fonts/font.ts';
import { helveticaWidth } from '../fonts/pdf-fonts.ts';

/**
 * Measures text in tests, because Node.js has no canvas. Arabic letters count as question marks, which are about as
 * wide.
 */
export const measureWithoutCanvas: Measure = (text, { size, isBold }) =>
  (helveticaWidth(text, isBold) * size) / 1000;

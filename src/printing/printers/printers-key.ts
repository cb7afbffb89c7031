/** The preference that holds the printers of this device. The host finds their addresses there. */
export const printersKey = 'printing.printers';

/** The preference that stores this device's printers. The host reads their addresses from it, too. */
export const printersKey = 'printing.printers';

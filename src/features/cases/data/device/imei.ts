/** Whether a text has the 15 digits of an IMEI but a wrong check digit. Other serial numbers cannot be checked. */
export function isMistypedImei(serial: string): boolean {
  const digits = serial.replace(/\s/g, '');
  if (!/^\d{15}$/.test(digits)) return false;
  const sum = [...digits].reduce((total, digit, index) => {
    const value = Number(digit) * (index % 2 === 0 ? 1 : 2);
    return total + (value > 9 ? value - 9 : value);
  }, 0);
  return sum % 10 !== 0;
}

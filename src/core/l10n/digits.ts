/** `2580` as `٢٥٨٠`. */
export function toArabicDigits(text: string): string {
  // 0x660 is the code of ٠, so 2 becomes 0x662, ٢.
  return text.replace(/[0-9]/g, (digit) => String.fromCharCode(0x660 + Number(digit)));
}

/** `٢٥٨٠` as `2580`. */
export function toLatinDigits(text: string): string {
  // ٥ is 0x665, which gives 5.
  return text.replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - 0x660));
}

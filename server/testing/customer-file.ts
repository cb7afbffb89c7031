const firstNames = [
  'محمد',
  'فاطمة',
  'عبد القادر',
  'Amel',
  'Karim',
  'Réda',
  'Noëlle',
  'سارة',
  'يوسف',
  'Hélène',
];
const lastNames = ['بن علي', 'Benali', 'حداد', 'Kaci', 'مرابط', 'Saïdi', 'زروقي', 'Hamdi'];
const streets = ['12, rue des Frères', 'حي النصر', 'Cité 200 logts; bât. "B"', 'شارع الاستقلال'];

/** Different ways to write the same number. In the last one, a spreadsheet has dropped the 0. */
const spellings: readonly ((number: string) => string)[] = [
  (number) => `0${number}`,
  (number) => `0${number.replace(/(\d{3})(\d\d)(\d\d)(\d\d)/, '$1 $2 $3 $4')}`,
  (number) => `0${number.replace(/(\d{3})(\d{3})(\d{3})/, '$1.$2.$3')}`,
  (number) => `+213${number}`,
  (number) => `00213 ${number.replace(/(\d{3})(\d{6})/, '$1-$2')}`,
  (number) => number,
];

/** Errors that are added to one row in fifty, in turn. */
const faults: readonly Partial<Record<'name' | 'phone' | 'email' | 'wilaya', string>>[] = [
  { phone: '0555 12' },
  { name: '' },
  { email: 'amel@' },
  { wilaya: 'Atlantis' },
];

interface CustomerFile {
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** How many rows repeat the number of an earlier one. */
  readonly repeated: number;
  readonly broken: number;
}

/** Ten years of customers with duplicates and errors, in the encoding of an old Arabic Windows. */
export function customerFile(rows: number): CustomerFile {
  const lines = ['الاسم;Téléphone;E-mail;Adresse;Wilaya;Solde;ملاحظات'];
  let repeated = 0;
  let broken = 0;
  for (let index = 0; index < rows; index++) {
    const isRepeated = index % 40 === 39;
    const isBroken = index % 50 === 25;
    if (isRepeated) repeated++;
    const fault = isBroken ? faults[broken++ % faults.length]! : {};
    const number = String(550_000_000 + (isRepeated ? index - 20 : index));
    const row = {
      name: `${firstNames[index % 10]} ${lastNames[index % 8]} ${index}`,
      phone: spellings[index % 6]!(number),
      email: index % 3 ? '' : `client${index}@exemple.dz`,
      wilaya: ['16', 'Oran', 'سطيف', ''][index % 4],
      ...fault,
    };
    const address = streets[index % 4]!.replaceAll('"', '""');
    const note = index % 7 ? '' : '"écran fissuré\nà rappeler"';
    lines.push(`${row.name};${row.phone};${row.email};"${address}";${row.wilaya};${index * 50},00;${note}`);
  }
  return { bytes: toWindows1256(lines.join('\r\n')), repeated, broken };
}

export function toWindows1256(text: string): Uint8Array<ArrayBuffer> {
  const letters = new TextDecoder('windows-1256').decode(Uint8Array.from({ length: 256 }, (_, byte) => byte));
  const bytes = new Map([...letters].map((letter, byte) => [letter, byte]));
  return Uint8Array.from([...text], (letter) => bytes.get(letter) ?? 0x3f);
}

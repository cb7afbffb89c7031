/** The greatest length of these texts, whether somebody types them or a file contains them. */
export const textLimits = {
  customer: { name: 120, email: 120, address: 200, city: 80, notes: 2000, tag: 30 },
  part: { name: 120, brand: 80, location: 40, sku: 40, barcode: 48 },
  device: { brand: 60, model: 80, color: 30, serial: 64, problem: 1000, conditionNote: 500, secret: 64 },
  intakeNotes: 2000,
  repair: { notes: 5000, diagnosis: 2000, fee: 80, contactNote: 2000, moveNote: 1000 },
  quote: { customerName: 150, notes: 2000, brand: 80, model: 120, problem: 2000 },
  /** Something on a sale or a quote that is no part of the stock. */
  freeLine: 200,
  payment: { reference: 128, note: 1000 },
  customerPayment: { reference: 64, note: 500 },
  delivery: { reference: 60 },
  supplierReturn: { reference: 120, note: 1000 },
  shop: { name: 80, address: 200, city: 80, email: 255, conditions: 1000 },
  member: { name: 80, role: 40 },
  /** What members correct on their own page, where older and longer names stand. */
  profile: { name: 150, email: 190 },
  ticket: { subject: 200, body: 5000 },
  backup: { email: 190, password: 64 },
  /** Any other remark. */
  note: 500,
  /** Why something was done, and where papers or lists show it in one line. */
  reason: 500,
  briefReason: 200,
} as const;

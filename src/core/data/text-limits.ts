/** The greatest length of these texts, whether somebody types them or a file contains them. */
export const textLimits = {
  customer: { name: 120, email: 120, address: 200, city: 80, notes: 2000, tag: 30 },
  part: { name: 120, brand: 80, location: 40 },
  device: { brand: 60, model: 80, color: 30, serial: 64, problem: 1000, conditionNote: 500 },
  intakeNotes: 2000,
} as const;

/*
 * Makes sample repairs from nothing but their number, so the same number gives the same repair
 * each time. Each field steps through its own list at a different pace, which mixes the
 * combinations.
 */
import type { StatusTone } from '../feedback/status-badge.tsx';

// Repairs of an imaginary shop, for the gallery.

export interface SomeRepair {
  id: string;
  reference: string;
  customer: string;
  phone: string | undefined;
  device: string;
  problem: string;
  status: StatusTone;
  balance: number;
}

const customers = [
  'Amel Benali',
  'محمد بوزيد',
  'Karim Haddad',
  'سميرة قاسي',
  'Yacine Ait Ahmed',
  'Sarl Informatique El Bahdja',
  'نور الدين شريف',
  'Lina Mansouri',
  'عبد القادر بن يوسف',
  'Élodie Ferhat',
];
const devices = [
  'Galaxy A54',
  'iPhone 12',
  'Redmi Note 13 Pro',
  'Oppo A78',
  'MacBook Air M1',
  'Galaxy Tab A9',
];
const problems = [
  'Écran cassé',
  'الشاشة لا تستجيب للمس',
  'Ne charge plus',
  'بطارية تنفد بسرعة',
  "Tombé dans l'eau, ne s'allume pas",
  'Connecteur de charge à remplacer',
];
const statuses: StatusTone[] = ['pending', 'inProgress', 'waitingParts', 'ready', 'completed', 'refused'];

export function someRepair(number: number): SomeRepair {
  // The remainder keeps the index inside the list for whole numbers from 0 up. A step that shares
  // no factor with the list's length reaches every entry: for repair 3, customers give 21 % 10 =
  // 1, the second name.
  const pick = <T>(values: readonly T[], step: number) => values[(number * step) % values.length]!;
  return {
    id: `repair-${number}`,
    reference: `REP-${String(number).padStart(5, '0')}`,
    customer: pick(customers, 7),
    phone:
      number % 9 === 0
        ? undefined
        : `0${550 + (number % 240)} ${10 + (number % 83)} ${10 + (number % 77)} 04`,
    device: pick(devices, 5),
    problem: pick(problems, 1),
    status: pick(statuses, 11),
    balance: (number * 37) % 4 === 0 ? 0 : (((number * 350) % 24000) + 500) * 100,
  };
}

/**
 * Counts down, so a count of 3 gives repairs 3, 2 and 1.
 */
export const someRepairs = (count: number) =>
  Array.from({ length: count }, (_, index) => someRepair(count - index));

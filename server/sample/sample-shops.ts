import { argon2 } from '#core/auth/verifier/argon2.ts';
import { credentialHasher } from '#core/auth/verifier/credential-hasher.ts';
import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import type { DefaultRoleName } from '../accounts/new-shop/default-roles.ts';
import { addMember, foundShop } from '../accounts/new-shop/found-shop.ts';
import type { ServerContext } from '../context.ts';
import { keepLogo } from '../files/shop-logo.ts';
import { inShop, inShopOn } from '../in-shop.ts';
import { chooseRepairs } from '../onboarding/choose-repairs.ts';
import { changeSettings } from '../store/change-settings.ts';
import { shops } from '../store/server-tables.ts';
import { sampleLogo } from './sample-logo.ts';

/** The same ids on every machine. */
const id = (number: number) => `00000000-0000-7000-8000-${String(number).padStart(12, '0')}`;

export const sampleShop = {
  id: id(1),
  name: 'Atelier Benali',
  locale: 'fr',
  address: '12 rue Didouche Mourad, Alger-Centre',
  legal: [
    { label: 'RC', value: '16/00-0123456 A 26' },
    { label: 'NIF', value: '001616012345678' },
  ],
  branches: [
    { id: id(11), name: 'Alger-Centre', city: 'Alger' },
    { id: id(12), name: 'Bab Ezzouar', city: 'Alger' },
  ],
} as const;

/** The set-up shows the address and registration numbers from here, so they have to say the same as `sampleShop`. */
const sampleContact = {
  'shop.address': '12 rue Didouche Mourad',
  'shop.city': 'Alger-Centre',
  'shop.rc': sampleShop.legal[0].value,
  'shop.nif': sampleShop.legal[1].value,
  'shop.phones': ['+213550000101', '021 63 00 01'],
  'shop.email': 'contact@atelier-benali.example',
  'shop.opening_hours': {
    ...Object.fromEntries(
      ['sat', 'sun', 'mon', 'tue', 'wed', 'thu'].map((day) => [day, [['09:00', '18:00']]]),
    ),
    fri: [],
  },
};

/** The owner's second shop, so that signing in asks which one to open. */
const secondShop = {
  id: id(2),
  name: 'Mobile Oran',
  locale: 'fr',
  branches: [{ id: id(21), name: 'Oran', city: 'Oran' }],
} as const;

interface SampleMember {
  readonly id: string;
  readonly name: string;
  readonly phone: string;
  readonly role: DefaultRoleName;
  readonly password: string;
  readonly pin: string;
  readonly branchIds?: readonly string[];
  /** Only for members who use a second factor. */
  readonly twoFactorSecret?: string;
}

export const sampleStaff = {
  owner: {
    id: id(101),
    name: 'Amel Benali',
    phone: '+213550000101',
    role: 'owner',
    password: 'atelier-amel',
    pin: '2580',
  },
  technician: {
    id: id(102),
    name: 'Karim Haddad',
    phone: '+213550000102',
    role: 'technician',
    password: 'atelier-karim',
    pin: '1470',
    branchIds: [id(11)],
  },
  cashier: {
    id: id(103),
    name: 'Nadia Saïdi',
    phone: '+213550000103',
    role: 'cashier',
    password: 'atelier-nadia',
    pin: '3690',
  },
  manager: {
    id: id(104),
    name: 'Samir Ziani',
    phone: '+213550000104',
    role: 'admin',
    password: 'atelier-samir',
    pin: '1590',
    twoFactorSecret: 'TOLVANIXSAMPLE2A',
  },
} as const satisfies Readonly<Record<string, SampleMember>>;

/** Fast but weak. Only for the sample's passwords, which anybody can read in this source. */
export const quickHasher = credentialHasher(argon2, { memory: 8, iterations: 1, parallelism: 1 });

/** Fills an empty server with two shops and their staff. */
export async function addSampleShops(context: ServerContext): Promise<void> {
  const { database, files } = context;
  if (await database.first(sql`SELECT * FROM ${shops}`, shops)) return;
  const staff = await Promise.all(
    Object.values<SampleMember>(sampleStaff).map(async ({ password, pin, ...member }) => ({
      ...member,
      locale: 'fr',
      // Sample members do not need the guided tour.
      tourCompletedAt: context.now(),
      passwordHash: await quickHasher.makeVerifier(password),
      pinHash: await quickHasher.makeVerifier(pin),
    })),
  );
  await database.transaction(async (tx) => {
    await inShopOn(tx, context, sampleShop.id, async (shop) => {
      await foundShop(shop, sampleShop);
      await keepLogo(shop, files, sampleLogo);
      await changeSettings(shop, 'shop', sampleContact);
      for (const member of staff) await addMember(shop, member);
    });
    await inShopOn(tx, context, secondShop.id, async (shop) => {
      await foundShop(shop, secondShop);
      await addMember(shop, { ...staff[0]!, id: id(201) });
      await chooseRepairs(shop);
    });
  });
}

/** Sets up the sample shop as a new one, unless it already is. */
export async function openSampleShop(context: ServerContext): Promise<void> {
  if (await isSampleShopOpen(context.database)) return;
  await inShop(context, sampleShop.id, (shop) => chooseRepairs(shop));
}

/** The shop has been set up if it has categories of devices. */
export async function isSampleShopOpen(read: Reader): Promise<boolean> {
  const oneOfItsOwn = sql`SELECT id FROM ${deviceCategories} WHERE tenant_id = ${sampleShop.id} LIMIT 1`;
  return (await read.first(oneOfItsOwn, { id: uuid() })) !== undefined;
}

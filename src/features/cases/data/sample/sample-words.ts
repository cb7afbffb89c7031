import { text } from '#core/l10n/text.ts';

// What the sample says. It keeps the language in which it was loaded.

export const customerName = text('Client exemple', 'Sample customer', 'زبون تجريبي');

export const problems = {
  phone: text(
    'Écran cassé, le tactile ne répond plus',
    'Cracked screen, touch not responding',
    'شاشة مكسورة واللمس لا يستجيب',
  ),
  laptop: text('La batterie ne charge plus', 'Battery no longer charges', 'البطارية لا تشحن'),
};

export const partNames = {
  screen: text('Écran Samsung A52', 'Samsung A52 screen', 'شاشة Samsung A52'),
  battery: text('Batterie HP ProBook 450', 'HP ProBook 450 battery', 'بطارية HP ProBook 450'),
};

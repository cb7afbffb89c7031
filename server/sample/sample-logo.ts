/** A phone beside the shop's initials. */
export const sampleLogo = {
  mime: 'image/png',
  bytes: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAPAAAAB4AQAAAADkzUKKAAABjElEQVR42tXXwW3FIAwAUCMOHNmgjEI3g07QlbJJGcFHDoi0mPyfDwFHilQ15RTlSSHYDjGwsgNuzRnKMDNGYjnjQCxm7InhhN2Eq4Idc97Y/AanjfUNuUY7zLjmCmes6CL+OS+qJNjwLGbsiffK6VkSW57NhOGEBbEecxaFV89zmLEEjpP05RbO2Q35o7KaMBBHtbjh3E+2K6xLH5bcsO85VUZd+JiSJwczSmhsuS+HKIiDIT5UCz4Y9WjuIBvu3zwo4sVW7sOybAygSlgOrIl95aA69g1jz2AeLIdsiaFy7DjvLIbsXrl9eDSpcoY1Hxl1hPXBcFgYqigqi8q+ZYmVE30EfVBRotzZHViEjeXGTcYQFkUcf9i7Pt8R3vXOtq+1VCZ75baYcpmscAlHYTPmybZX3oVhD47jhecA7JaLPEfBs2Q58ZwV/zc44U+ev+7wH/uvjPA67O15b2uGvDdFQ75xOwcAbzxbnp2/ynljc5ntvIVet4XZa83/CZ8cPE6OLWmekZsf17jxDbkODqAxZ/PGAAAAAElFTkSuQmCC',
    'base64',
  ),
};

/*
 * Stores new mail at the front of an account's gifts, which SendMail relies on to push the stored
 * copy with its new uid.
 */
#include "server/rules/Mailbox.h"

#include "server/World.h"

namespace Tzor::Server {

namespace {

constexpr std::ptrdiff_t MAX_LETTERS = 30; // of one type, from other players
constexpr size_t MAX_LISTED = 100;

} // namespace

bool PutMail(Account& to, Model::Gift mail)
{
    // Mail with items or a product skips the limit, yet counts towards it for later letters of its
    // type.
    if (mail.items.empty() && mail.productId.empty() &&
        std::ranges::count(to.gifts, mail.type, &Model::Gift::type) >= MAX_LETTERS)
        return false;
    mail.uid = NewId();
    to.gifts.insert(to.gifts.begin(), std::move(mail)); // first, so that it is listed before others of the same second
    return true;
}

bool SendMail(World& world, Account& to, Model::Gift mail)
{
    if (!PutMail(to, std::move(mail)))
        return false;
    world.sockets.Push(to.id, "giftReceived", to.gifts.front());
    return true;
}

void RemoveMail(World& world, Account& from, const std::string& uid)
{
    std::erase_if(from.gifts, [&](const Model::Gift& gift) { return gift.uid == uid; });
    // The ids are captured by value, since the task runs after this call has returned.
    world.schedule.After(0, [&world, account = from.id, uid] {
        world.sockets.Push(account, "giftClaimed", Model::ClaimGiftResponse{.giftsClaimed = {uid}});
    });
}

std::vector<Model::Gift> ListMail(const Account& account)
{
    std::vector<Model::Gift> mail = account.gifts;
    std::ranges::stable_sort(mail, std::ranges::greater(), &Model::Gift::timeStamp);
    // Cut after sorting, so that the oldest are left out.
    mail.resize(std::min(mail.size(), MAX_LISTED));
    return mail;
}

} // namespace Tzor::Server
